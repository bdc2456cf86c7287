#pragma once

#include "economy/Prices.h"
#include "engine/Enum.h"
#include "engine/Record.h"

ENUM(OrderStatus, None, OrderWaitTimer, OrderToAccept, OrderInProgress, OrderToClim, OrderLoadingToBoat, OrderCancel,
     OrderOnDelivery)

ENUM(HubType, Trash_Hub, Farm_Hub, Farmers_Market, New_Town_Hub)

struct ClienRewardInfo {
  IdleCurrency cashreward;
  int bizReward = 0;
  FIELDS(cashreward, bizReward)
};

struct HUB_ClientInfo {
  // The numbers of the client's face and of what he says.
  int id = 0, speech = 0;
  // How much he orders of each kind that the hub trades.
  std::vector<int> orderTarget;
  ClienRewardInfo clienRewardInfo;
  // Where there is only one kind, its amount may be stored alone.
  void VisitFields(FieldVisitor& visitor);

  int GetTotal() const;
};

// An order from the wait for clients to the claim of its reward.
struct OrderModel {
  // The VIP's number: at every hub he comes after three ordinary clients, who count from 0.
  static constexpr int vipClient = 3;

  OrderStatus orderStatus = OrderStatus::None;
  std::vector<HUB_ClientInfo> listOfClients;
  int currentSelectedClientId = 0;
  // The chapter in which the clients came, counted from 0.
  int chapter = 0;
  // Whether the VIP wants an advert for his order, or else gems.
  bool isVipOrderAcceptWithRV = false;
  // Tons, bags or crops that have arrived, by kind.
  std::vector<int> delivered;
  int boxesLoaded = 0;
  // What clients have said to the player, the latest last.
  std::vector<int> heard;
  FIELDS(orderStatus, listOfClients, currentSelectedClientId, chapter, isVipOrderAcceptWithRV, delivered, boxesLoaded,
         heard)
  void Check() const;

  // Seconds.
  float remainingTimerForNextOrder = 0;
  // How much is on its way to the hub.
  int truckStartedForHUB = 0;

  const HUB_ClientInfo& Client() const { return listOfClients.at(size_t(currentSelectedClientId)); }
  bool HasClients() const { return !listOfClients.empty(); }
  bool IsVip() const { return currentSelectedClientId == vipClient; }
  int GetTotalDelivered() const;
};

// How much clients order in a chapter. The upper end is never reached.
struct RangeData {
  int minOrderValue = 0, maxOrderValue = 0, minOrderValueForVIP = 0, maxOrderValueForVIP = 0;
  FIELDS(minOrderValue, maxOrderValue, minOrderValueForVIP, maxOrderValueForVIP)
  void Check() const;
};
// What designers set for a hub: content/tuning/trash_hub_orders.json and so on.
struct HUB_Scriptable {
  RangeData p1_RangeData, p2_RangeData, p3_RangeData, p4_RangeData;
  // Seconds until the next clients come, by chapter. For a player who has bought the VIP orders they come half a minute
  // earlier.
  std::array<float, 4> waitSeconds{};
  // What it costs to skip the wait, to accept the VIP's order, and to claim a larger reward.
  GemPrice gemsCost_InstantOrder, vipOrderAcceptGemCost, diamondCostForMultiplier;
  // By how much an advert, or gems, multiply the reward.
  int rvMultiplier = 0, diamondsMultiplier = 0;
  FIELDS(p1_RangeData, p2_RangeData, p3_RangeData, p4_RangeData, waitSeconds, gemsCost_InstantOrder,
         vipOrderAcceptGemCost, diamondCostForMultiplier, rvMultiplier, diamondsMultiplier)
  const RangeData& GetRangeData(int prestigeLevel) const;
};
