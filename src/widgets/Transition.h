#pragma once

#include "engine/Widget.h"

// How a window comes and goes before its shade: at once, in from the right, or growing out of its middle.
struct Transition {
  enum class Way : uint8_t { AtOnce, Slide, SlideWithFade, Grow };
  Way way = Way::AtOnce;
  // Screens follow the speed of the game, popups don't.
  Clock clock = Clock::Game;
  float inTime = 0.2f, outTime = 0.2f;
  Ease inEaseType = Ease::OutBack, outEaseType = Ease::InBack;
  float minScale = 0.1f;

  void In(const Ref<Widget>& window, const Ref<Widget>& shade, std::function<void()> done) const;
  // The window is where it was again when this is done, for the next time.
  void Out(const Ref<Widget>& window, const Ref<Widget>& shade, std::function<void()> done) const;

 private:
  void Run(const Ref<Widget>& window, const Ref<Widget>& shade, bool isComing, std::function<void()> done) const;
};

inline const Transition UScreenBaseAnimation{};
inline const Transition SlideScreenAnimation{.way = Transition::Way::Slide};
inline const Transition SlideScreenWithFadeAnimation{.way = Transition::Way::SlideWithFade};
inline const Transition PopUpScreenAnimation{.way = Transition::Way::Grow};
inline const Transition PopupScaleAnimation{.way = Transition::Way::Grow, .clock = Clock::Real, .minScale = 0.01f};
