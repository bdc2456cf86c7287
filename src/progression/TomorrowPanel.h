#pragma once

#include "ui/BaseScreen.h"

// What the people build for tomorrow stays a secret, but the mayor can lend them a hand: it costs a quarter of what a
// night pays.
class TomorrowPanel : public BaseScreen {
 public:
  TomorrowPanel() { ShowBalances(), ShowOnce(); }
  std::string screenTitle() const override { return "Tomorrow"; }

 protected:
  void Fill() override;
};
