#pragma once

#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "economy/IdleCurrency.h"
#include "engine/Record.h"
#include "save/StoredValue.h"

// What designers set for the time away: content/tuning/offline.json.
struct OfflineBaseData {
  // In minutes.
  float minimumTimeRequiredToCalculateMinutes = 2, maxTimeForRewardInMinute = 240;
  // Who has the night shift earns longer, and more.
  float m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager = 1080;
  // By chapter.
  std::array<float, 4> multipliers{3, 8, 10, 10}, multipliers_ForIAPUser{20, 28, 32, 32};
  int rewardMultiplierForRVOrTicket = 4, rewardMultiplierForGems = 8, gemCost = 10;
  FIELDS(minimumTimeRequiredToCalculateMinutes, maxTimeForRewardInMinute,
         m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager, multipliers, multipliers_ForIAPUser,
         rewardMultiplierForRVOrTicket, rewardMultiplierForGems, gemCost)
};

// Pays for the time in which the player was away: the game was closed, killed, or its window out of sight. Up to which
// moment he was here is written with every save, and what he hasn't collected yet is kept until he does. So no way of
// leaving loses an hour, and none is paid twice.
class OfflineScreenLogicAndController : public SingletonBaseController<OfflineScreenLogicAndController> {
 public:
  // One reward, for the panel.
  struct ScreenDataArgs {
    // In seconds, and in minutes: what is paid at most.
    double comeBackTime = 0;
    float maxLimitInMinute = 240;
    IdleCurrency currentReward, rvRewardValue, gemRewardValue;
    bool isOfflineManagerHired = false;
  };
  ScreenDataArgs GetDataToDisplayScreen() const;
  const OfflineBaseData& GetDefaultValues() const;
  // The player has taken it.
  void OnOfflineRewardCollected();

  // As if he had been away for so long, for scripts and tests.
  void SetAwayForTest(double seconds);

  void OnCreate() override;
  void OnPause(bool paused) override;

 private:
  // Since the moment that was written last. Where the computer's own clock can tell, a turned calendar changes nothing.
  double GetOfflineDuration() const;
  void SaveQuitTime() const;
  void CheckTimeAndDisplay();
  void Show();

  const StringPropertyWithScop GameQuitTimeUtcTicks{"global", "GameQuitTimeUtcTicks"},
      GameQuitElapsedRealtime{"global", "GameQuitElapsedRealtime"}, GameQuitBootCount{"global", "GameQuitBootCount"};
  // In seconds, not collected yet.
  const StoredValue<double> away{"global", "GameAwayTime"};
  bool isInitialized = false;
  std::weak_ptr<PriorityQueuePipeline::PipelineItem> pipelineItem;
};
