#pragma once

#include "engine/Widget.h"

// At the corner of a button that brings so many times as much: "5×". It stands above what the button says.
class TimesMark : public Surface {
 public:
  explicit TimesMark(std::string words) : Surface(Theme::Get("yellow"), 42), words(std::move(words)) {}
  void OnCreate() override {
    Shadow(10).At({1, 0}, {14, -42}, {92, 72});
    Create<Text>(words, 40)->Bold().Align(0.5f).Fill();
    Scale(this, 1.1f, 0.7f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  }

 private:
  const std::string words;
};
