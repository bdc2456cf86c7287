#include "plants/Belt.h"

void Belt::OnFrame() {
  if (!isRunning) return;
  constexpr int things = 4;
  constexpr float pace = 1.2f;
  way = std::fmod(way + pace * Time::Frame(), length);
  model->Part("wheel").SetTurn({0, 0, -720 * way / length});
  for (int i = 1; i <= things; ++i) {
    const float place = std::fmod(way + length * float(i) / things, length);
    model->Part(fmt::format("ride{}", i)).SetOffset({0, 0, place});
  }
}
