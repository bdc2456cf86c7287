#pragma once

// The one source of chance: small, fast, and the same on every machine for the same seed.
class Random {
 public:
  explicit Random(uint64_t seed) : state(seed) {}

  uint64_t Next() {
    state += 0x9E3779B97F4A7C15;
    uint64_t z = state;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return z ^ (z >> 31);
  }
  // From the first up to, but without, the second; the first when there is nothing between.
  int Int(int from, int below) { return below > from ? from + int(Next() % (uint64_t(below) - uint64_t(from))) : from; }
  // From 0 up to, but without, 1.
  double Part() { return double(Next() >> 11) * 0x1.0p-53; }
  float Float(float from, float to) { return from + float(Part()) * (to - from); }
  bool Chance(double part) { return Part() < part; }

  template <class T>
  void Shuffle(std::vector<T>& items) {
    for (size_t i = items.size(); i > 1; --i) std::swap(items[i - 1], items[size_t(Int(0, int(i)))]);
  }
  template <class List>
  auto& Pick(List& items) {
    if (items.empty()) throw std::invalid_argument("nothing to pick from");
    return items[size_t(Int(0, int(items.size())))];
  }

  uint64_t state;
};
