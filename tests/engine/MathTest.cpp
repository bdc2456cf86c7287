#include <gtest/gtest.h>

#include "engine/Math.h"

TEST(Math, PoseKeepsItsTurnThroughTheWayBack) {
  for (const Vec3 turn : {Vec3{0, 90, 0}, Vec3{30, -120, 0}, Vec3{-20, 45, 70}, Vec3{0, 0, 90}}) {
    const Pose pose = Pose::From({1, 2, 3}, turn, {2, 3, 4});
    EXPECT_NEAR((pose.Turn() - turn).Length(), 0, 1e-3) << turn.x << " " << turn.y << " " << turn.z;
    EXPECT_NEAR((pose.Inverse().Point(pose.Point({5, 6, 7})) - Vec3{5, 6, 7}).Length(), 0, 1e-4);
  }
  // What faces +z looks along +x after a quarter turn.
  EXPECT_NEAR(Pose::From({}, {0, 90, 0}, {1, 1, 1}).Forward().x, 1, 1e-6);
}

TEST(Math, ColorsAreReadOrRefused) {
  EXPECT_EQ(Color::Parse("#ffE40080"), (Color{255, 228, 0, 128}));
  for (const char* bad : {"", "ffe400", "#ffe40", "#ffe40g"}) EXPECT_FALSE(Color::Parse(bad)) << bad;
}
