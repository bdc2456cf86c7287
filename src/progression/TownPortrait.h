#pragma once

#include "widgets/TownPicture.h"

// The player's own town as it lies there now, by night: lights in the windows, and a sun that can rise. In its midst
// are its people's homes.
class TownPortrait : public TownPicture {
 public:
  explicit TownPortrait(float height) : TownPicture("", height) {}
  void Draw(Canvas& canvas) override;
  void LetSunRise(float seconds);

 protected:
  void Take(const View& view) override;

 private:
  Picture night;
  float darkness = 1;
};
