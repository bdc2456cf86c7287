#pragma once

#include "engine/Widget.h"

// Makes a button repeat while it is held, faster and faster. A shorter press is a tap.
class UI_TapAndHold : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;
  void OnDisable() override { StopTapAndHoldLoop(); }
  // Nothing repeats until the player presses again.
  void StopTapAndHoldLoop();

  Event<> OnTapAndHold, OnTapAndHoldEnd;

  // A task that is done stops whatever the player is holding.
  static void StopCurrentRunningTapAndHold();

 private:
  bool isPressed = false;
  float held = 0, sinceLast = 0;
  int repeats = 0;
};
