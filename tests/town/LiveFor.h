#pragma once

#include "engine/Engine.h"

// For long waits, in frames as long as those of a slow computer: the town gets on in them, too.
inline void LiveFor(Engine& engine, float seconds) {
  for (int frames = int(std::lround(seconds * 15)); frames > 0; --frames) engine.Frame(1.0f / 15);
}
