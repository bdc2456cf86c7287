#pragma once

// Multipliers of earnings that run for a while; none exist until offers sell them.
struct Mults {
  // "cash", "gems", "bizcash" or "trash".
  static float GetTotalMult(std::string_view /*id*/) { return 1; }
};
