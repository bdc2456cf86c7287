#pragma once

#include "engine/Component.h"
#include "engine/Enum.h"
#include "engine/Picture.h"
#include "events/ChaseModel.h"

// Where a running event stands; it follows from what is known of it.
ENUM(ChaseState, InProgress = 2, CompletedAwaitingClaim, ClosedAwaitingClaim, ReadyToClose = 6, Pause)

// For analytics: what of the event was shown or tapped, and what led there.
void TellOfChase(const char* event, const char* triggeredBy, const char* name = nullptr);

// Leads the chase's event: counts what the player does, fills one milestone after the other, and knows what waits to be
// claimed.
class ChaseController : public Component {
 public:
  explicit ChaseController(Chase::RuntimeModel& model) : runtimeModel(model) {}
  void OnCreate() override;

  Chase::RuntimeModel& runtimeModel;
  ChaseState State() const;
  bool IsEventExpired() const;

  // Of a milestone, or once all are reached the grand prize.
  bool IsRewardWaiting() const;
  bool IsGrandPricePending() const;

  void TriggerTask(const ChaseTaskTriggerEventArgs& done);

  enum Art { Background, Title, Icon, Badge };
  std::shared_ptr<const Picture> Get(Art art) const { return pictures[art]; }

  // So many items came in.
  Event<int> onChaseCalculationCompleted;
  // Its time is over, all of it is done, or its pictures have come.
  Event<> onStateChanged;

 private:
  void RequestToDownloadAssets();
  void Fill(int64_t items);
  bool IsAllMilestoneArchived() const;
  void UpdateAnalytics(const Chase::TaskModel* completed = nullptr) const;

  std::array<std::shared_ptr<const Picture>, 4> pictures;
};
