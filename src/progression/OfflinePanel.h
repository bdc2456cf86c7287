#pragma once

#include "progression/OfflineScreenLogicAndController.h"
#include "ui/BaseScreen.h"

class Model;
class TownPortrait;

// Welcomes the player back: his town by night, over which the sun rises, what is new there, how long he was away, and
// what was earned meanwhile. He takes it, or makes more of it for an advert or gems.
class OfflinePanel : public BaseScreen {
 public:
  OfflinePanel();
  std::string screenTitle() const override { return "Welcome Screen"; }

 protected:
  void Fill() override;
  void PrepareForInAnimation() override;
  void AfterScreenOutAnimationCompleted() override;

 private:
  void AddPictures();
  void AddGuide(const Ref<Widget>& town);
  // So many times as much.
  static void AddFactor(const Ref<Widget>& button, int factor);
  void AddNightShift();
  void OnClickClaim();
  void Collect(const IdleCurrency& amount);

  OfflineScreenLogicAndController::ScreenDataArgs dataArgs;
  // What townspeople put up over night, if there is something, each in a picture of its own.
  std::vector<Ref<Model>> news;
  std::vector<Ref<TownPortrait>> pictures;
  Ref<Text> greeting, rewardText;
  bool isCollected = false;
};
