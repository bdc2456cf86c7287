#pragma once

#include "engine/Animator.h"
#include "hubs/HubDock.h"

// The dock of the old town's trash hub at work: a crane empties the trucks, a press makes a box of each ton, and
// workers carry the boxes on board.
class Data_HUB_Animation : public HubDock {
 public:
  Data_HUB_Animation(const Ref<OrderHub>& orders, const Ref<Model>& building)
      : HubDock(orders, building, "trash hub") {}
  void OnCreate() override;
  void StartBoxMakeAnimation(int totalTon) override;

 private:
  Ref<Animator> craneAnimator;
};
