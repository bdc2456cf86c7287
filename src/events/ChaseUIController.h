#pragma once

#include "core/PriorityQueuePipeline.h"
#include "engine/Widget.h"
#include "events/ChaseController.h"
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

  // "25:01:01", or that it's over.
  std::string TimeText() const;

 private:
  using Item = PriorityQueuePipeline::Item;
  void Refresh();
  void PointOut();
  void CheckAutoOpen();
  void Collect();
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
  int itemsToFly = 0;
  bool wasPointedOut = false;
  const DateTimePropertyWithScop lastOpened{"chase", "last_chase_auto_open_time"};
};
