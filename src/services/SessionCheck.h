#pragma once

#include "engine/Component.h"

// Counts sessions: the first game scene begins one, going away ends it, coming back begins the next.
class SessionCheck : public Component {
 public:
  void OnCreate() override;
  void OnPause(bool paused) override;

 private:
  bool isAwakeCall = true;
};
