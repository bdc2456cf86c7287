#pragma once

#include "engine/Widget.h"
#include "missions/TaskListener.h"

class Badge;

// The card below the top bar: the one thing to do next, how far it is, and what it brings. A tap leads to the button
// that brings it on; when it's done, to its reward.
class TaskItemView : public Button {
 public:
  TaskItemView();
  void OnCreate() override;
  // In a wide window the card leaves the middle free.
  void Measure() override;
  // Shows the next mission, the chest of a finished pack, or the end of the chapter.
  void Refresh();
  Ref<Button> GetButton() { return this; }
  std::string GetCollectRewardString() const { return rewardText->Get(); }

 private:
  enum class State { Nothing, InProgress, ReadyToCollect, Chest, ChapterDone };
  State GetState() const;
  void OnClicked();
  void PointAfter(float seconds);
  bool PointHere();
  // Gives the card the look of its new state.
  void Turn();
  void TurnPage();

  Ref<TaskListener> mission;
  State state = State::Nothing;
  Ref<Widget> opening, page;
  Ref<Image> taskIconImage;
  Ref<Text> description, misProgressCount, rewardText;
  Ref<Gauge> fillImage, prestigeProgressFillImage;
  Tween hand;
};

// The missions on the main screen: the card, and the button in the bar below that opens their list.
class TaskShuffleUIController : public Component {
 public:
  void OnCreate() override;
  Ref<TaskItemView> currentActiveViewInstance;

 private:
  void Refresh();
  // Tells the player that a mission is done, whatever the card shows.
  void ShowAlert();
  Ref<Surface> activeMissionAlert;
  // How much of the pack is claimed. When all is, its chest stands on the button.
  Ref<Gauge> toTheChest;
  Ref<Text> packCount;
  Ref<Image> picture;
  // How many rewards wait.
  Ref<Badge> rewards;
};
