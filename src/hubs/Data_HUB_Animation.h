#pragma once

#include "engine/Animator.h"
#include "hubs/BoatMovement.h"
#include "hubs/OrderHub.h"

// The dock of the trash hub at work: a crane empties the trucks, a press makes a box of each ton, workers carry the
// boxes on board, and with the last one the boat sails.
class Data_HUB_Animation : public Component {
 public:
  Data_HUB_Animation(const Ref<OrderHub>& orders, const Ref<Model>& building) : orders(orders), building(building) {}
  void OnCreate() override;

  // A truck has come, and the order takes so many of its tons.
  void StartBoxMakeAnimation(int totalTon);

  // --- For the workers
  // Whether there is a box that nobody fetches yet; from now on the one who asked does.
  bool ClaimBox();
  void DecreaseBoxFororder() { --claimed, boxForOrder->Show(--boxCountForOrder); }
  void IncreaseBoxInBoat();

 private:
  void OnStatusUpdated();
  Routine MakeBoxes(int count);

  const Ref<OrderHub> orders;
  const Ref<Model> building;
  Ref<Animator> craneAnimator;
  Ref<HubBoxes> boxForOrder;
  Ref<BoatMovement> boat;
  int boxCountForOrder = 0, claimed = 0;
  OrderStatus status = OrderStatus::None;
};
