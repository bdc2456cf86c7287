#pragma once

#include "hubs/OrderScreenBase.h"

// The boat with the next clients is on its way; gems bring it at once.
class OrderScreenWaitingForOrder : public OrderScreenBase {
 public:
  using OrderScreenBase::OrderScreenBase;
  void OnCreate() override;
  void OnEnter() override;
  void OnStatusUpdated() override;

 private:
  bool CanSkipByAdvert() const { return *hub->rules.placements.skipAdvert != 0; }
  Ref<Gauge> way;
  Ref<ModelView> boat;
  Ref<Text> waitingTextView;
};
