#pragma once

#include "engine/Texts.h"
#include "engine/Widget.h"

// At the corner of a button that brings so many times as much: "5×".
class TimesMark : public Surface {
 public:
  explicit TimesMark(int factor) : Surface(Theme::Get("yellow"), 42), factor(factor) {}
  void OnCreate() override {
    Shadow(10).At({1, 0}, {10, -22}, {96, 84});
    Create<Text>(Tr("common", "times", factor), 44)->Bold().Align(0.5f).Fill();
    Scale(this, 1.1f, 0.7f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  }

 private:
  const int factor;
};
