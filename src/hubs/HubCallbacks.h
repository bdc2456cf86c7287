#pragma once

#include "economy/IdleCurrency.h"
#include "hubs/OrderModel.h"

class OrderHub;

// One order as analytics hear of it.
struct HubOrderArgs {
  std::string hubName;
  HubType hubType = HubType::Trash_Hub;
  IdleCurrency money, bizCash;
  // What was ordered: {"trash", 12}.
  std::map<std::string, int> additionalValues;
  // In seconds of the game.
  double startTime = 0, endTime = 0;
};

// Tells analytics about the orders of one hub.
class HubCallbacks {
 public:
  void OnOrderAccepted(const OrderHub& hub);
  // Reports nothing after a restart: then nobody knows how long the order took.
  void OnOrderCompleted();
  // Only for a plain claim. One for an advert or gems is reported as a sale.
  static void OnOrderClaimed(const OrderHub& hub, const IdleCurrency& cash, int biz);

 private:
  std::optional<HubOrderArgs> hubOrderArgs;
};
