#pragma once

#include "engine/Widget.h"
#include "missions/TaskListener.h"

struct PromotionView;

// A line of the list: one mission with what the player can do about it just now.
class MissionItemController : public Surface {
 public:
  explicit MissionItemController(Ref<TaskListener> mission);
  void OnCreate() override;
  bool Shows(const Ref<TaskListener>& other) const { return mission == other; }
  void Refresh();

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
  Ref<Button> AddFreeButton(const std::string& text, std::function<void()> click);
  void DestroyWithEffect();

  Ref<TaskListener> mission;
  MissionItemStage stage = MissionItemStage::None;
  Ref<Text> description, taskCurrentValue, reward;
  Ref<Image> taskIcon;
  // On which a yellow icon can be seen while the row is yellow.
  Ref<Surface> iconGround;
  Ref<Gauge> fillBar;
  Ref<Row> actions;
  // What its buttons show anew each second.
  std::function<void()> refreshButtons;
};
