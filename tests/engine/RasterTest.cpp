#include <gtest/gtest.h>

#include "engine/Raster.h"

static View SmallView() {
  View view;
  view.width = 80;
  view.height = 60;
  view.size = 10;
  view.Update();
  view.position = -view.forward * 50;
  return view;
}

TEST(ViewTest, GroundPointsComeBackFromTheScreen) {
  const View view = SmallView();
  for (const Vec3 point : {Vec3{0, 0, 0}, {7, 0, -3}, {-2.5f, 4, 9}}) {
    const Vec3 pixel = view.ToScreen(point), back = view.ToGround({pixel.x, pixel.y}, point.y);
    EXPECT_LT((back - point).Length(), 1e-3f);
  }
}

static constexpr Color red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};

// An upright square across the view, turned about y so that it may cut through others.
static FaceList Wall(Color color, float turn, float z) {
  const Pose pose = Pose::From({0, 0, z}, {0, turn, 0}, {1, 1, 1});
  FaceList list;
  list.Add(std::array{pose.Point({-5, -5, 0}), pose.Point({-5, 5, 0}), pose.Point({5, 5, 0}), pose.Point({5, -5, 0})},
           color);
  return list;
}

static Picture Draw(std::vector<FaceList> lists) {
  Raster raster;
  raster.Begin(SmallView());
  for (const FaceList& list : lists) raster.Add(list);
  Picture picture;
  raster.End(picture, {0, 0, 0, 255});
  return picture;
}

TEST(RasterTest, WallsThatCutThroughEachOtherShowTheirNearHalves) {
  const FaceList one = Wall(red, 30, 0), other = Wall(green, -30, 0);
  const Picture picture = Draw({one, other});
  const Picture swapped = Draw({other, one});
  for (const Picture& shown : {picture, swapped}) {
    EXPECT_EQ(shown.Row(30)[32], green.Argb());
    EXPECT_EQ(shown.Row(30)[48], red.Argb());
  }
}

TEST(RasterTest, ShadowsDarkenOnceAndOnlyWhatLiesBehindThem) {
  FaceList shadows = Wall({0, 0, 0, 128}, 0, 0), twice;
  for (int i = 0; i < 2; ++i) twice.Add(shadows.points, {0, 0, 0, 128}, Face::Kind::Shadow);
  const uint32_t behind = Draw({Wall(blue, 0, 5), twice}).Row(30)[40];
  EXPECT_NEAR(behind & 0xFF, 127, 2);
  EXPECT_EQ(Draw({Wall(blue, 0, -5), twice}).Row(30)[40], blue.Argb());
}

// Neighbours share an edge: no gap, no background shining through; where the shape ends, the edge is smooth.
TEST(RasterTest, EdgesAreTightBetweenNeighboursAndSmoothOutside) {
  FaceList halves;
  halves.Add(std::array{Vec3{-4, -5, 0}, Vec3{-4, 5, 0}, Vec3{1.3f, 5, 0}, Vec3{-0.7f, -5, 0}}, red);
  halves.Add(std::array{Vec3{-0.7f, -5, 0}, Vec3{1.3f, 5, 0}, Vec3{5, 4, 0}, Vec3{4, -5, 0}}, red);
  const Picture picture = Draw({halves});
  int partly = 0;
  for (int x = 30; x < 52; ++x) EXPECT_EQ(picture.Row(30)[x], red.Argb()) << x;
  for (const uint32_t pixel : picture.pixels) partly += pixel != red.Argb() && pixel != 0xFF000000;
  EXPECT_GT(partly, 20);
}

// A screen as odd as it may be, with shapes far beyond its borders.
TEST(RasterTest, ShapesBeyondTheScreenAreCut) {
  View view = SmallView();
  view.width = 33;
  view.height = 17;
  view.Update();
  FaceList list;
  list.Add(std::array{Vec3{-9000, 0, -9000}, Vec3{-9000, 0, 9000}, Vec3{9000, 0, 9000}, Vec3{9000, 0, -9000}}, green);
  list.AddDisc(-view.forward * 700, 500, blue.WithAlpha(0.5f));
  Raster raster;
  raster.Begin(view);
  raster.Add(list);
  Picture picture;
  raster.End(picture, red);
  ASSERT_EQ(picture.pixels.size(), 33u * 17u);
  for (const uint32_t pixel : picture.pixels) EXPECT_NEAR(pixel >> 8 & 0xFF, 127, 2);
}
