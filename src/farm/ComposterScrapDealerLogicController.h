#pragma once

#include "core/Singleton.h"
#include "engine/Follower.h"
#include "engine/Model.h"
#include "save/StoredValue.h"
#include "ui/DealPanel.h"

// While the composter is full and nobody is left to clean, a dealer comes with his truck. For an advert or gems he pays
// for what the cleaners in the queue carry, and drives away with it. He comes a few times in half a day.
class ComposterScrapDealerLogicController : public SingletonBaseController<ComposterScrapDealerLogicController> {
 public:
  void OnCreate() override;
  // The dealer comes, unless he has come too often in this half day.
  void TriggerScrapDealer();

 private:
  void CheckTimeAndUpdate_RV_Count();
  void OnClickOnScrapDealerButton_Composter();
  void DoOnSuccessRv_Or_Gems(int loads);
  void DoOnWorkerReached_At_ScrapDealer();
  void PayWhatIsDue();
  void DriveAway();

  IntPropertyWithScop dealsLeft{"composter", "ComposterScrapdealCount"};
  DateTimePropertyWithScop nextDeals{"composter", "ComposterScrapdealTimer"};
  Spline wayOut;
  Ref<Follower> follower;
  Ref<Model> scrapDealerObject_Truck;
  Ref<DealerPin> scrapDealerObject_Button;
  int finalRewardValue = 0, totalLoaded = 0;
  // Loads that he has bought and that are still on their way: after a restart he pays for them at once.
  IntPropertyWithScop loadsToPay{"composter", "ComposterScrapdealLoadsToPay"};
};
