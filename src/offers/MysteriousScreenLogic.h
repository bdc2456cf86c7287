#pragma once

#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "economy/IdleCurrency.h"
#include "economy/Prices.h"
#include "engine/Record.h"
#include "ui/BaseScreen.h"

// What designers set for the investor: content/tuning/investor.json.
struct InvestorTuning {
  // Seconds of play between two visits.
  int mysteriousTimeFrequency = 0;
  // By chapter: he pays so many times what a ton of trash from each house brings in all.
  std::array<int, 4> rewardMultiplierForRVOrTicket{}, rewardMultiplierForGems{};
  GemPrice diamondCost;
  void Check() const {
    if (std::min(std::ranges::min(rewardMultiplierForRVOrTicket), std::ranges::min(rewardMultiplierForGems)) < 1)
      throw WrongValue("he must bring something");
  }
  FIELDS(mysteriousTimeFrequency, rewardMultiplierForRVOrTicket, rewardMultiplierForGems, diamondCost)
};

// From time to time a mysterious investor comes to town, when the player has a moment for him.
class MysteriousScreenLogic : public SingletonBaseController<MysteriousScreenLogic> {
 public:
  struct ScreenDataArgs {
    IdleCurrency rvRewardValue, gemRewardValue;
    int diamondCost = 15;
    // How many investors came so far, this one included.
    int displayCounter = 0;
  };
  ScreenDataArgs GetDataToDisplayScreen() const;
  void DoOnCloseView();
  void OnFirstFrame() override;

 private:
  void StartTimer();
  void CheckAndDisplayScreen();
  Routine DisplayScreenWhenPlayerIsIdle();

  PriorityQueuePipeline::Item pipelineItem;
};

// What the investor offers: cash for an advert, more of it for gems.
class MysteriousPanel : public BaseScreen {
 public:
  MysteriousPanel() : BaseScreen(PopUpScreenAnimation) { ShowBalances(), ShowOnce(); }
  std::string screenTitle() const override { return "Mysterious Panel"; }

 protected:
  void Fill() override;
  void AfterScreenOutAnimationCompleted() override;

 private:
  void AddPicture();

  MysteriousScreenLogic::ScreenDataArgs dataArgs;
};
