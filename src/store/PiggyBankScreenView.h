#pragma once

#include "store/PiggyBank.h"
#include "ui/BaseScreen.h"

// What is in the piggy bank, how it fills, and the hammer that breaks it.
class PiggyBankScreenView : public BaseScreen {
 public:
  PiggyBankScreenView() { ShowBalances(), ShowOnce(); }
  std::string screenTitle() const override { return "Piggy Bank Screen"; }
  void OnCreate() override;
  // The piggy bank is broken: shows how many gems the player got.
  void Celebrate(int gems);

 protected:
  void Fill() override;
  void OnClickClose() override;

 private:
  void Say(const std::string& text);
  Ref<Button> AddButton(const char* color, const std::string& name, const std::string& label);
  void ShowSleeping();
  void ShowTutorial(const PiggyBankConfig& config);
  void ShowProgress(PiggyBankTask& task);
  void ShowHammer(const PiggyBankTask& task);
  std::string ClockText() const;

  bool isExplaining = false, isAwake = false;
  Ref<Text> clock;
};
