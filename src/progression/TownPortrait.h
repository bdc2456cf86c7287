#pragma once

#include "engine/Model.h"
#include "engine/Widget.h"

// The player's own town as it lies there now, by night: lights in the windows, and a sun that can rise. In its midst
// are its people's homes.
class TownPortrait : public Widget {
 public:
  explicit TownPortrait(Vec2 size) { this->size = size; }
  void OnCreate() override;
  void LetSunRise(float seconds);

 private:
  View FindView() const;
  Ref<Image> night;
};
