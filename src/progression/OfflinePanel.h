#pragma once

#include "progression/OfflineScreenLogicAndController.h"
#include "services/PromotionView.h"
#include "ui/BaseScreen.h"

class StoreBaseButton;
class TownPortrait;

// Welcomes the player back: his town by night, over which the sun rises, how long he was away, and what was earned
// meanwhile. He takes it, or makes more of it for an advert or gems.
class OfflinePanel : public BaseScreen {
 public:
  OfflinePanel();
  std::string screenTitle() const override;

 protected:
  void Fill() override;
  void PrepareForInAnimation() override;
  void AfterScreenOutAnimationCompleted() override;

 private:
  void AddGuide();
  // So many times as much.
  void AddWay(const Ref<StoreBaseButton>& button, int factor, const PromotionView& offer);
  void AddNightShift();
  void OnClickClaim();
  void Collect(const IdleCurrency& amount);
  PromotionView Describe(int factor, const char* way) const;

  OfflineScreenLogicAndController::ScreenDataArgs dataArgs;
  Ref<TownPortrait> town;
  Ref<Text> greeting, rewardText;
  bool isCollected = false;
};
