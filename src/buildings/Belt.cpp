#include "buildings/Belt.h"

Belt::Belt(const Ref<Model>& model, const Rules& rules) : length(rules.length) {
  for (int i = 1; i <= rules.things; ++i) things.push_back(model->Part(rules.thing + std::to_string(i)));
  if (!rules.wheel.empty()) wheel = model->Part(rules.wheel);
}

void Belt::OnFrame() {
  constexpr float pace = 1.2f;
  if (speed > 0) way = std::fmod(way + pace * speed * Time::Frame(), length);
}

void Belt::OnSeen() {
  wheel.SetTurn({0, 0, -720 * way / length});
  for (size_t i = 0; i < things.size(); ++i) {
    things[i].SetOffset({0, 0, std::fmod(way + length * float(i) / float(things.size()), length)});
  }
}
