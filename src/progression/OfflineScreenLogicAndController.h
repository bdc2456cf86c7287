#pragma once

#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "economy/OfflineBaseData.h"
#include "save/KeptMoment.h"

// Pays for the time in which the player was away: the game was closed or killed, its window minimised, or the computer
// asleep. Every second, and with every save, the game writes down that he is here; a gap between two such moments is
// time away, and is kept until he collects its pay. So no way of leaving loses an hour, and none is paid twice.
class OfflineScreenLogicAndController : public SingletonBaseController<OfflineScreenLogicAndController> {
 public:
  // One reward, for the panel.
  struct ScreenDataArgs {
    // In minutes: how long the player was away, how much of that is paid, and how long the town works alone at most.
    double away = 0, paid = 0;
    float maxLimitInMinute = 0;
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
