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
    // In minutes. The town works for so long at most while one is away.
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
  // The player has taken it. Who left while the panel was shown is paid for that afterwards.
  void OnOfflineRewardCollected(const ScreenDataArgs& reward);
  // The panel is gone. Whoever closed it before the player could take his pay, it comes again.
  void OnPanelClosed();

  // He was away for so long; scripts may say so, too.
  void AddAbsence(double seconds);

  void OnCreate() override;
  void OnPause(bool paused) override;

 private:
  void NotePresence();
  void CheckTimeAndDisplay();
  static Routine ShowWhenFree();

  const KeptMoment lastHere{"global", "GameQuitTimeUtcTicks", "GameQuitElapsedRealtime", "GameQuitBootCount"};
  // Not paid yet, in seconds. Each is paid up to the limit.
  const SerializeObjectJsonPropertyWithScop<std::vector<double>> absences{"global", "GameAbsences"};
  bool isInitialized = false;
  // While the panel is shown or waits for its turn.
  PriorityQueuePipeline::Item pipelineItem;
};
