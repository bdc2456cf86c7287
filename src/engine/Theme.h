#pragma once

#include "engine/Math.h"

// The one look of all flat things, from content/theme.json: colours, corners, sizes of texts.
class Theme {
 public:
  // "panel", "text", "green": a missing one is logged once and shows as pink.
  static Color Get(std::string_view name);
  // What lies beneath something of this colour and makes it look thick.
  static Color Edge(std::string_view name);
  static float Size(std::string_view name);
};
