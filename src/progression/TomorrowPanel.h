#pragma once

#include "town/MorningGifts.h"
#include "ui/BaseScreen.h"

// What the people build for tomorrow: a surprise, and one more thing that the mayor chooses and pays.
class TomorrowPanel : public BaseScreen {
 public:
  TomorrowPanel() { ShowBalances(), ShowOnce(); }
  std::string screenTitle() const override { return "Tomorrow"; }
  // It is built in another place each day, but the badge that leads here keeps its own until something is ordered.
  static void AddBadge();

 protected:
  void Fill() override;

 private:
  // How much of it stands.
  void AddFair();
  // The latest of what the guide has told.
  void AddStory(const std::string& line);
  void AddOffer(Widget& row, const MorningGifts::Gift& gift);
};
