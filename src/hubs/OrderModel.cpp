#include "hubs/OrderModel.h"

#include <numeric>

void HUB_ClientInfo::VisitFields(FieldVisitor& visitor) {
  visitor("id", id);
  visitor("speech", speech);
  const boost::json::value* stored = visitor.in ? visitor.in->if_contains("orderTarget") : nullptr;
  if (stored && stored->is_number()) {
    visitor("orderTarget", orderTarget.emplace_back());
  } else {
    visitor("orderTarget", orderTarget);
  }
  visitor("clienRewardInfo", clienRewardInfo);
}

int HUB_ClientInfo::GetTotal() const { return std::accumulate(orderTarget.begin(), orderTarget.end(), 0); }
int OrderModel::GetTotalDelivered() const { return std::accumulate(delivered.begin(), delivered.end(), 0); }

void OrderModel::Check() const {
  if (orderStatus == OrderStatus::None) return;
  if (listOfClients.size() != vipClient + 1 || currentSelectedClientId < 0 || currentSelectedClientId > vipClient)
    throw WrongValue("an order needs its four clients");
  // A complete order may be stored without what has arrived.
  const bool isCounted =
      delivered.size() == Client().orderTarget.size() || (delivered.empty() && orderStatus == OrderStatus::OrderToClim);
  if (!isCounted || Client().GetTotal() < 1) throw WrongValue("an order needs something to deliver");
}

void RangeData::Check() const {
  if (minOrderValue < 1 || maxOrderValue <= minOrderValue || minOrderValueForVIP < 1 ||
      maxOrderValueForVIP <= minOrderValueForVIP) {
    throw WrongValue("orders begin at 1, and the upper end lies above the lower one");
  }
}

const RangeData& HUB_Scriptable::GetRangeData(int prestigeLevel) const {
  switch (prestigeLevel) {
    case 1:
      return p2_RangeData;
    case 2:
      return p3_RangeData;
    case 3:
      return p4_RangeData;
    default:
      return p1_RangeData;
  }
}
