#pragma once

#include "ui/AbstractPopup.h"

// The end of a chapter as one small window, without the pages that celebrate it. Nothing in the game opens it.
class Prestige_UI_Screen_1_2 : public AbstractPopup {
 public:
  explicit Prestige_UI_Screen_1_2(int level) : level(level) {}
  std::string screenId() const override { return fmt::format("Prestige_{}UI_Screen_1", level + 1); }
  std::string screenTitle() const override { return fmt::format("Prestige {} Panel 1", level + 1); }

 protected:
  void Fill() override;

 private:
  // The chapter that is done.
  const int level;
};

struct PrestigeUI_Handler {
  // Opens the window if the player is ready to leave this chapter; the last one has none.
  static void CheckAndEnablePrestugeUI();
  static void EnableFirstPanle(int level);
  static void ClosePanle();
  // The player's cash in its short form; up to a thousand counts as 0.
  static std::string CostText();
};
