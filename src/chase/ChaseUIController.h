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
  // The event is over.
  void DestroyUI();

  // What is left in such a form, or that it's over.
  std::string TimeText(std::string (*format)(double seconds)) const;
  // The bar as it is to be seen: what is still in the air doesn't count.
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
  // One after the other, until none is left. The item keeps other popups waiting meanwhile.
  void DisplayChaseRewards(const Item& item);
  Routine DisplayWhenIdle(Item item);
  void FillChest(ChaseGrandPriceRewardScreen& chest);
  void Wait(std::function<void(const Item&)> start);

  const Ref<ChaseController> controller;
  Ref<Button> widget;
  Ref<Gauge> progress;
  Ref<Text> count, clock;
  // On screen now.
  Ref<Component> reward;
  std::weak_ptr<PriorityQueuePipeline::PipelineItem> waiting;
  Chase::MSArgs shown;
  // What came in and wasn't seen yet.
  Chase::ChaseCalculationArgs receivedEvents;
  bool isAnimationRunning = false;
  // By itself the page opens once at most, and not before its pictures are there.
  bool mayHaveOpened = false;
  // The hand came when it was like this.
  ChaseState pointedOutIn = ChaseState::Invalid;
  const DateTimePropertyWithScop lastOpened{"chase", "last_chase_auto_open_time"};
};
