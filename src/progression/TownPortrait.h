#pragma once

#include "engine/Model.h"
#include "engine/Widget.h"

// The player's own town as it lies there now, by night: lights in the windows, and a sun that can rise. In its midst is
// what is new there, or else its people's homes.
class TownPortrait : public Widget {
 public:
  explicit TownPortrait(Vec2 size, const Ref<Model>& news = {}) : news(news) { this->size = size; }
  void OnCreate() override;
  void LetSunRise(float seconds);

 private:
  View FindView() const;
  const Ref<Model> news;
  Ref<Image> night;
};
