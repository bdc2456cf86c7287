#pragma once

#include "engine/ModelView.h"
#include "hubs/OrderHub.h"
#include "widgets/WindowFrame.h"

// What a hub's orders are good for, such as the house that they build: how far it is, and a button that leads there.
// Hidden while they build nothing.
class PurposeRow : public InfoRow {
 public:
  explicit PurposeRow(const Ref<OrderHub>& hub) : InfoRow("crane"), hub(hub) {}
  void OnCreate() override;
  Vec2 Wanted() override;

 private:
  void Refresh();

  const Ref<OrderHub> hub;
  Ref<ModelView> picture;
  Ref<Gauge> progress;
};
