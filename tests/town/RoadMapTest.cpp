#include <gtest/gtest.h>

#include "town/RoadMap.h"

// A truck goes from its depot to each plot, on to the dump yard and home, and never turns on the spot.
TEST(RoadMap, RoundTripsAreDrivable) {
  const RoadMap map("marrowby");
  // One truck waits outside until there is something to fetch.
  RoadMap::Stop exit = map.NamedStop("depot exit"), waiting = map.NamedStop("depot waiting");
  exit.direction = 0;
  EXPECT_LT(map.Route(exit, waiting).Length(), 30);
  for (const Vec2 plot : {Vec2{14, -158}, Vec2{-24, -158}, Vec2{-24, -137}}) {
    RoadMap::Stop at = map.NamedStop("depot exit");
    at.direction = 0;
    Vec3 lastDirection;
    float length = 0;
    for (RoadMap::Stop next : {map.NearestStop(map.FromGrid(plot)), map.NamedStop("dumpyard gate"),
                               map.NamedStop("dumpyard unload"), map.NamedStop("depot door")}) {
      const Spline leg = map.Route(at, next);
      const Vec3 begins = leg.DirectionAt(0);
      EXPECT_TRUE(length == 0 || Dot(begins, lastDirection) > 0.2f) << plot.x << " after " << length;
      lastDirection = leg.DirectionAt(leg.Length());
      length += leg.Length();
      at = next;
    }
    EXPECT_GT(length, 250);
    EXPECT_LT(length, 700);
  }
}
