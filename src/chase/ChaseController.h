#pragma once

#include "chase/ChaseModel.h"
#include "engine/Component.h"
#include "engine/Enum.h"
#include "engine/Picture.h"

// Where a running event stands, calculated from its time, its milestones and its pictures.
ENUM(ChaseState, Invalid, AwaitingStart, InProgress, CompletedAwaitingClaim, ClosedAwaitingClaim, Finalized,
     ReadyToClose, Pause)

// For analytics: what of the event was shown or tapped, and what led there.
void TellOfChase(const char* event, const char* triggeredBy, const char* name = nullptr);

// Leads the chase's event: counts what the player does, fills one milestone after the other, and knows what waits to be
// claimed.
class ChaseController : public Component {
 public:
  explicit ChaseController(Chase::RuntimeModel& model) : runtimeModel(model) {}
  void OnCreate() override;

  Chase::RuntimeModel& runtimeModel;
  ChaseState RecalculateChaseState() const;
  bool IsEventExpired() const;
  // While the event is paused nothing counts, and its badge is hidden.
  void SetPauseState(bool pause);

  // Whether a milestone's reward waits to be claimed or, once all are reached, the grand prize.
  bool IsAnyRewardPendingToClaim() const;
  bool IsAnyGrandPriceRewardPending() const;

  void TriggerTask(const ChaseTaskTriggerEventArgs& done);
  void CompleteAllMilestoneForTest();

  enum Art { Background, Title, Icon, Badge };
  std::shared_ptr<const Picture> Get(Art art) const { return pictures[art]; }

  // The player got items, which filled these milestones.
  Event<Chase::ChaseCalculationArgs> onChaseCalculationCompleted;
  // The event's time is over, all its milestones are reached, or its pictures have come.
  Event<> onStateChanged;

 private:
  void RequestToDownloadAssets();
  bool IsAssetsBundleLoaded() const;
  void CheckIfMileStoneCompleted(int64_t items);
  bool IsAllMilestoneArchived() const;
  // Stores for analytics how this milestone stands; without a number the one that is being filled.
  void UpdateAnalytics(size_t bar) const;
  void UpdateAnalytics() const { UpdateAnalytics(runtimeModel.milestoneListModel.GetCurrentMilestoneIndex()); }

  std::array<std::shared_ptr<const Picture>, 4> pictures;
  bool IsPause = false;
  // The task that was completed last.
  std::string completedTask;
};
