#pragma once

#include "hubs/BoatMovement.h"
#include "hubs/OrderHub.h"

// Where the boxes of an order wait for the boat, and the boat that brings the clients and sails with the last box. What
// makes the boxes and who carries them on board is each hub's own.
class HubDock : public Component {
 public:
  // The town's map knows where that site's boxes lie, and how its boats come and leave.
  HubDock(const Ref<OrderHub>& orders, const Ref<Model>& building, std::string site)
      : orders(orders), building(building), site(std::move(site)) {}
  void OnCreate() override;

  // A truck has come, and the order takes so many of its tons.
  virtual void StartBoxMakeAnimation(int totalTon) { Start(MakeBoxes(totalTon, 0)); }

  // Trash that had arrived when the game ended, but wasn't on board yet, becomes boxes again.
  void MakeMissingBoxes();

  // --- For those who carry the boxes
  // Reserves a box for the worker who asks. False when there is none left for him.
  bool ClaimBox();
  void DecreaseBoxFororder() { --claimed, boxForOrder->Show(--boxCountForOrder); }
  void IncreaseBoxInBoat() { orders->BoxLoaded(); }

 protected:
  Routine MakeBoxes(int count, float after);
  const Ref<OrderHub> orders;
  const Ref<Model> building;
  const std::string site;

 private:
  void OnStatusUpdated();

  Ref<HubBoxes> boxForOrder;
  Ref<BoatMovement> boat;
  int boxCountForOrder = 0, claimed = 0;
  OrderStatus status = OrderStatus::None;
};
