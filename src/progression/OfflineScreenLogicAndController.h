#pragma once

#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "economy/IdleCurrency.h"
#include "economy/Prices.h"
#include "engine/Record.h"
#include "save/KeptMoment.h"

// What designers set for the time away: content/tuning/offline.json.
struct OfflineBaseData {
  // In minutes. The reminder that comes when the town has worked for the longest time has its own in
  // local_notification_config.json, and names the hours in its text.
  float minimumTimeRequiredToCalculateMinutes = 2, maxTimeForRewardInMinute = 240;
  // Who has the night shift earns longer, and more.
  float m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager = 1080;
  // By chapter.
  std::array<float, 4> multipliers{3, 8, 10, 10}, multipliers_ForIAPUser{20, 28, 32, 32};
  int rewardMultiplierForRVOrTicket = 4, rewardMultiplierForGems = 8;
  GemPrice gemCost = 10;
  void Check() const {
    if (std::min(std::ranges::min(multipliers), std::ranges::min(multipliers_ForIAPUser)) <= 0)
      throw WrongValue("the town must earn something while the player is away");
  }
  FIELDS(minimumTimeRequiredToCalculateMinutes, maxTimeForRewardInMinute,
         m_maxTime_ForReward_InMinute_AfterPurchased_OfflineManager, multipliers, multipliers_ForIAPUser,
         rewardMultiplierForRVOrTicket, rewardMultiplierForGems, gemCost)
};

// Pays for the time in which the player was away: the game was closed or killed, its window minimised, or the computer
// asleep. Every second, and with every save, the game writes down that he is here; a gap between two such moments is
// time away, and is kept until he collects its pay. So no way of leaving loses an hour, and none is paid twice.
class OfflineScreenLogicAndController : public SingletonBaseController<OfflineScreenLogicAndController> {
 public:
  // One reward, for the panel.
  struct ScreenDataArgs {
    // In minutes: how long the player was away, how much of that is paid, and how long the town works alone at most.
    double away = 0, paid = 0;
    float maxLimitInMinute = 240;
    IdleCurrency currentReward, rvRewardValue, gemRewardValue;
    bool isOfflineManagerHired = false;
    // How many absences it pays.
    size_t absences = 0;
  };
  ScreenDataArgs GetDataToDisplayScreen() const;
  // What the town earns by itself in so many minutes.
  IdleCurrency PayFor(double minutes, bool isOfflineManagerHired) const;
  const OfflineBaseData& GetDefaultValues() const;
  // The player has taken the reward. If he was away again while the panel was shown, that is paid afterwards.
  void OnOfflineRewardCollected(const ScreenDataArgs& reward);
  // The panel is gone. If it was closed before the player could take his pay, it comes again.
  void OnPanelClosed();

  // The player was away for so many seconds. Scripts may say so, too.
  void AddAbsence(double seconds);

  void OnCreate() override;
  void OnPause(bool paused) override;

 private:
  void NotePresence();
  void CheckTimeAndDisplay();
  static Routine ShowWhenFree();

  const KeptMoment lastHere{"global", "GameQuitTimeUtcTicks", "GameQuitElapsedRealtime", "GameQuitBootCount"};
  // The times away that aren't paid yet, in seconds. Each is paid up to the limit.
  const SerializeObjectJsonPropertyWithScop<std::vector<double>> absences{"global", "GameAbsences"};
  bool isInitialized = false;
  // Set while the panel is shown or waits for its turn.
  PriorityQueuePipeline::Item pipelineItem;
};
