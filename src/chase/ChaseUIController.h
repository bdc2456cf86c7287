#pragma once

#include "chase/ChaseController.h"
#include "core/PriorityQueuePipeline.h"
#include "engine/Widget.h"
#include "save/StoredValue.h"

class ChaseGrandPriceRewardScreen;

// The chase in town: its badge with the time that is left, what flies there, and the rewards that wait.
class ChaseUIController : public Component {
 public:
  explicit ChaseUIController(Ref<ChaseController> controller) : controller(controller) {}
  void OnCreate() override;
  void OnWidgetClicked();
  // Removes the badge and all screens, as the event is over.
  void DestroyUI();

  // The time that is left, written by this function, or the word for "over".
  std::string TimeText(std::string (*format)(double seconds)) const;
  // The bar as the player sees it: items that still fly don't count.
  const Chase::MSArgs& ShownProgress() const { return shown; }
  // The player has just seen the event's page.
  void SaveLastPopupOpenTimeStamp() const { lastOpened = Time::Utc(); }

 private:
  using Item = PriorityQueuePipeline::Item;
  void Refresh();
  void PointOut(ChaseState state);
  // Whether the page may open by itself.
  bool CheckAutoOpenPopupCooldown() const;
  void ShowProgress(const Chase::MSArgs& bar);
  void PerformAction();
  void DisplayParticles(Ref<Widget> target);
  // Shows one reward after the other. The item keeps other popups waiting until none is left.
  void DisplayChaseRewards(const Item& item);
  Routine DisplayWhenIdle(Item item);
  void FillChest(ChaseGrandPriceRewardScreen& chest);
  void Wait(std::function<void(const Item&)> start);

  const Ref<ChaseController> controller;
  Ref<Button> widget;
  Ref<Gauge> progress;
  Ref<Text> count, clock;
  // The window or chest with a reward that is open now.
  Ref<Component> reward;
  std::weak_ptr<PriorityQueuePipeline::PipelineItem> waiting;
  Chase::MSArgs shown;
  // Items that the player hasn't seen arrive yet.
  Chase::ChaseCalculationArgs receivedEvents;
  bool isAnimationRunning = false;
  // True once the page had its chance to open by itself, which comes when its pictures are there.
  bool mayHaveOpened = false;
  // The event's state when the hand last pointed at the badge.
  ChaseState pointedOutIn = ChaseState::Invalid;
  const DateTimePropertyWithScop lastOpened{"chase", "last_chase_auto_open_time"};
};
