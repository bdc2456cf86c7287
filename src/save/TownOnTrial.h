#pragma once

#include "engine/PerGame.h"

// A town that came from elsewhere is starting: until it stands, the one on disk is better and stays there.
struct TownOnTrial {
  static inline PerGame<bool> isStarting;
};
