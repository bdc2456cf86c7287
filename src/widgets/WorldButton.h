#pragma once

#include "engine/Widget.h"

// Makes a thing of the world answer to a tap. The model may be on the same object or beneath it.
class WorldButton : public Component {
 public:
  explicit WorldButton(std::function<void()> button = {}) : button(std::move(button)) {}
  std::function<void()> button;
  // A panel that closes must not open again by the same tap.
  void IgnoreThisTap();
};

// Brings taps that no widget took to what the finger met when it came down: a sign or the nearest thing. A drag is no
// tap.
class WorldTaps : public Component {
 public:
  void OnFrame() override;
  // As if this thing had been tapped; false when it doesn't answer.
  static bool Tap(const Object& thing);
  // Lets a tap on a sign count as one on the thing that it hangs on.
  static Ref<Button> TapThrough(const Ref<Pin>& sign, const Ref<Component>& thing);
};
