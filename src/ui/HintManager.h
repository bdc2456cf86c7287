#pragma once

#include "engine/Component.h"

// Tells a player who has never held an upgrade button that it works: five minutes after the power plant's tutorial,
// once, when nothing else wants his attention.
class HintManager : public Component {
 public:
  void OnCreate() override;

 private:
  Routine TellInTime();
};
