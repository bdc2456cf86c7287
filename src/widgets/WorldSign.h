#pragma once

#include "engine/Widget.h"

// An icon over a thing of the world, such as the arrow that tells of an upgrade the player can afford. It is made when
// it is first shown.
class WorldSign {
 public:
  // It lies on the thing, unless it has a height of its own.
  explicit WorldSign(std::string icon, float height = 0, float size = 84)
      : icon(std::move(icon)), height(height), size(size) {}
  void Show(const Ref<Component>& above, bool isShown);
  bool IsShown() const { return pin && pin->IsShown(); }

 private:
  std::string icon;
  float height, size;
  Ref<Pin> pin;
};
