#pragma once

#include "engine/Widget.h"

// The sign of a thing that stays where it is, such as a house or a heap: no two of them cover each other.
class StillPin : public Pin {
 public:
  using Pin::Pin;
};
