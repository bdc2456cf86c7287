#pragma once

// The helper `data` replaces this file.
struct Random {
  explicit Random(uint64_t) {}
};
