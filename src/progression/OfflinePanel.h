#pragma once

#include "progression/OfflineScreenLogicAndController.h"
#include "ui/BaseScreen.h"

// Welcomes the player back: the town by night, how long he was away, and what it has earned. He takes it, or makes more
// of it for an advert or gems.
class OfflinePanel : public BaseScreen {
 public:
  OfflinePanel();
  std::string screenTitle() const override;

 protected:
  void Fill() override;
  void PrepareForInAnimation() override;
  void OnClickClose() override { OnClickClaim(); }

 private:
  void AddTownByNight();
  void OnClickClaim();
  void Collect(const IdleCurrency& amount);
  void Report(const IdleCurrency& amount, bool isForGems);

  OfflineScreenLogicAndController::ScreenDataArgs dataArgs;
  Ref<Text> awayTime, rewardText;
  bool isCollected = false;
};
