#include "engine/ModelPicture.h"

#include <gtest/gtest.h>

TEST(ModelPictureTest, ShowsTheModelOnAClearBackgroundAndAPartAlone) {
  const auto whole = TakePicture({.model = "person"}, 60, 80);
  EXPECT_EQ(whole->Row(0)[0] >> 24, 0u);
  EXPECT_EQ(whole->Row(40)[30] >> 24, 255u);
  // A portrait fills the picture with the head.
  const std::map<std::string, Color> paints{{"skin", {255, 0, 0, 255}}};
  const auto skinIn = [&](const std::string& focus) {
    const auto picture = TakePicture({.model = "person", .paints = paints, .focus = focus, .turn = 180}, 80, 80);
    return std::count_if(picture->pixels.begin(), picture->pixels.end(), [](uint32_t pixel) { return (pixel >> 16 & 0xFF) > 150 && (pixel & 0xFFFF) == 0; });
  };
  EXPECT_GT(skinIn("head"), 4 * skinIn(""));
}
