#pragma once

#include "engine/Widget.h"
#include "missions/TaskListener.h"

struct PromotionView;

// A line of the list: one mission with what the player can do about it just now. A tap unfolds what an advert or gems
// would do.
class MissionItemController : public Button {
 public:
  explicit MissionItemController(Ref<TaskListener> mission);
  void OnCreate() override;
  bool Shows(const Ref<TaskListener>& other) const { return mission == other; }
  void Refresh();
  void Unfold(bool isWanted) { isUnfolded = isWanted, ShowExtras(); }
  Vec2 Wanted() override;

 private:
  enum class MissionItemStage { None, TimerRunning, InProgress, CompletedAndReadyToClaim, Leaving };
  MissionItemStage Stage() const;
  // The buttons of a stage.
  void FillTimerRunning();
  void FillInProgress();
  void FillReadyToClaim();
  // Claims several times the reward, for an advert or gems.
  void ClaimMore(Missions::ClaimWay way);
  // For analytics: what all payments in this row have in common.
  PromotionView Describe(bool isForGems) const;
  void AddFreeButton(const std::string& name, const std::string& text, std::function<void()> click);
  void ShowExtras();
  void DestroyWithEffect();

  Ref<TaskListener> mission;
  MissionItemStage stage = MissionItemStage::None;
  Ref<Text> description, taskCurrentValue, reward;
  Ref<Image> taskIcon;
  Ref<Gauge> fillBar;
  // The main button, and beneath it those for adverts and gems.
  Ref<Row> actions, extras;
  bool isUnfolded = false;
  // Sets what changes on the row's buttons, each second.
  std::function<void()> refreshButtons;
};
