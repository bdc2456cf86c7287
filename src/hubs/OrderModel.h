#pragma once

#include "economy/IdleCurrency.h"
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

// One who orders.
struct HUB_ClientInfo {
  // Which face, and which words.
  int id = 0, speech = 0;
  // So much of each kind that the hub trades.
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
  // The VIP wants an advert, or else gems.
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
  // What drives to the hub just now.
  int truckStartedForHUB = 0;

  const HUB_ClientInfo& Client() const { return listOfClients.at(size_t(currentSelectedClientId)); }
  bool HasClients() const { return !listOfClients.empty(); }
  bool IsVip() const { return currentSelectedClientId == vipClient; }
  int GetTotalDelivered() const;
};

// How much clients order, by chapter, as designers set it. The upper end is never reached.
struct RangeData {
  int minOrderValue = 5, maxOrderValue = 10, minOrderValueForVIP = 10, maxOrderValueForVIP = 15;
  FIELDS(minOrderValue, maxOrderValue, minOrderValueForVIP, maxOrderValueForVIP)
  void Check() const;
};
struct HUB_Scriptable {
  RangeData p1_RangeData, p2_RangeData, p3_RangeData, p4_RangeData;
  FIELDS(p1_RangeData, p2_RangeData, p3_RangeData, p4_RangeData)
  const RangeData& GetRangeData(int prestigeLevel) const;
};
