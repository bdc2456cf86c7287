#pragma once

#include <gtest/gtest.h>

#include "engine/Screen.h"
#include "engine/Widget.h"
#include "engine/World.h"

// The picture of the screen, of which only changes are drawn, must be the one that is drawn from nothing.
inline void CheckKeptPicture(const std::string& when) {
  World::CatchUp();
  const Picture kept = Screen::Draw();
  Picture anew(Screen::Width(), Screen::Height());
  DrawWorld(anew);
  Canvas canvas(anew);
  Ui::Draw(canvas);
  int different = 0;
  for (size_t i = 0; i < anew.pixels.size(); ++i) different += anew.pixels[i] != kept.pixels[i];
  EXPECT_EQ(different, 0) << "pixels differ when " << when;
}
