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
  // Several times the reward, for an advert or gems.
  void ClaimMore(Missions::ClaimWay way);
  // What all that is paid for here has in common, for analytics.
  PromotionView Describe(bool isForGems) const;
  void AddFreeButton(const std::string& name, const std::string& text, std::function<void()> click);
  void ShowExtras();
  void DestroyWithEffect();

  Ref<TaskListener> mission;
  MissionItemStage stage = MissionItemStage::None;
  Ref<Text> description, taskCurrentValue, reward;
  Ref<Image> taskIcon;
  Ref<Gauge> fillBar;
  // The one that matters, and beneath it the dearer ones.
  Ref<Row> actions, extras;
  bool isUnfolded = false;
  // What its buttons show anew each second.
  std::function<void()> refreshButtons;
};
