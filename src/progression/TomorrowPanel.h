#pragma once

#include "town/MorningGifts.h"
#include "ui/BaseScreen.h"

// What the people build for tomorrow: a surprise, and one more thing that the mayor chooses and pays.
class TomorrowPanel : public BaseScreen {
 public:
  TomorrowPanel() { ShowBalances(), ShowOnce(); }
  std::string screenTitle() const override { return "Tomorrow"; }

 protected:
  void Fill() override;

 private:
  void AddOffer(Widget& row, const MorningGifts::Gift& gift);
};
