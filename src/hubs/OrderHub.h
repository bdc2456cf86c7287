#pragma once

#include "core/ChaseManager.h"
#include "core/MissionEventHandler.h"
#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Component.h"
#include "hubs/HubCallbacks.h"
#include "names/GameUpgradeCostSource.h"
#include "save/StoredValue.h"

// What analytics call the gems and the adverts of a hub's screens.
struct HubPlacements {
  const char *skipGems = "Gem_newordertrash", *skipAdvert = "", *vipGems = "Gem_Viporder", *vipAdvert = "RV_Viporder",
             *claimGems = "Gem_trashhuborderclaim", *claimAdvert = "Rv_trashhuborder2x";
};

// How reports call its screen, its orders, its plain claims, the larger ones that it sells, its VIP orders, and what
// skips a wait.
struct HubReports {
  const char *screen = "Trash Hub Order Panel", *order = "trash_hub", *claim = "trash_hub", *largerClaim = "trash_hub",
             *vip = "trash_hub", *skipForGems = "trash_hub_instant_order_using_hc", *skipForAdvert = "";
};

// What the yard and the fire would earn with a ton: clients pay more.
IdleCurrency YardAndFire();
// And what the separation plant earns, for what is made of sorted trash.
IdleCurrency YardFireAndSorting();

// A name that a description must give, as none would do for all: without it, it doesn't compile.
struct RequiredName {
  RequiredName(const char* name) : name(name) {}
  operator const char*() const { return name; }
  const char* name;
};

// What tells one hub from another. All that isn't set is as most hubs have it.
struct HubDescription {
  // Where it is saved, its running order there, and its wait among the timers. Two hubs with one name share an order.
  RequiredName scope, orderKey, timerKey;
  // Its table of texts, and its tuning of order sizes.
  const char* name = "trash_hub";
  HubType hubType = HubType::Trash_Hub;
  HubPlacements placements{};
  HubReports reports{};
  // How its screens show it.
  const char *building = "trash_hub", *color = "blue";
  // What comes towards it while one waits, and whether that is by water.
  const char* carrier = "cargo_boat";
  bool isOnWater = true;
  // How many orders were claimed.
  const char* completedKey = "TrashHUB_CompletedOrder";
  // Whether the player has bought its VIP orders.
  const char *purchaseScope = "p4_trash_hub_2", *purchaseKey = "TRASH_HUB_BIG_ORDER_IAP";

  // What clients order: an icon for each kind. Most order one kind, and any number between the two ends but the upper.
  std::vector<std::string> goods{"trash"};
  std::function<std::vector<int>(int from, int below)> drawOrder;
  // Cash for each, which luck multiplies, and what the VIP makes of it.
  std::function<IdleCurrency()> unitPay = YardAndFire;
  std::function<IdleCurrency(const IdleCurrency& each)> vipPay{};
  std::array<float, 2> luck{1.5f, 2};
  // The more orders were done, the more business cash: for each thing that is ordered, or once for a VIP's whole order.
  bool paysVipLoyaltyOnce = false;
  GameCurrencyChangeId pays = GameCurrencyChangeId::TrashHub;

  // When all has arrived it is loaded, box by box, before the reward can be claimed.
  bool isShipped = false;
  // Analytics hear that an order is done as soon as all has arrived, and not only when it is on board.
  bool isDoneBeforeLoading = false;
  bool canCancel = false;
  // Why nothing arrives, and where the player can help; nothing while all goes well, or there is no place for more.
  struct Obstacle {
    std::string text;
    // Empty when he can only wait.
    std::function<void()> lead;
    // Things arrive, and he may send more there: its title is then "under_way".
    bool isFine = false;
  };
  std::function<std::optional<Obstacle>()> obstacle{};
  // The player sends the goods himself: whenever he has accepted, a hand shows him where.
  bool isSentByPlayer = false;
  // What all orders together are good for, such as the house that is built of them; nothing once it's done.
  struct Purpose {
    std::string name, text, model;
    // From 0 to 1.
    float progress = 0;
    // The camera goes there.
    std::function<void()> look;
  };
  std::function<std::optional<Purpose>()> purpose{};

  // Whom a claimed order is reported to.
  void (MissionEventHandler::*reportClaim)() = nullptr;
  // What chase events call its orders, where they know it.
  ChaseTaskType chaseTask = ChaseTaskType::NONE;
};

// Where clients order: after a wait four of them come, the player picks one or sends them away, the goods arrive, and
// the reward can be claimed. Then the next wait begins. Buildings bring the goods, screens pay for short cuts; each
// step counts only when it is its turn, so nothing is paid twice.
//   orders = Create<OrderHub>(HubDescription{.scope = "farm_hub", …, .goods = {"leaf"}});
class OrderHub : public Component {
 public:
  explicit OrderHub(HubDescription description)
      : rules(std::move(description)), isHubIapPurchased(rules.purchaseScope, rules.purchaseKey) {}

  const HubDescription rules;
  const HUB_Scriptable& Tuning() const;
  const StoredValue<bool> isHubIapPurchased;
  OrderModel order;
  // After every change, and in each frame of the wait.
  Event<> onStatusUpdate;
  // What a claim has just paid: cash and business cash.
  Event<IdleCurrency, int> onPaid;

  // Takes up what is saved, or begins with a wait; the first clients of all come at once.
  void Open(bool isNew = false);
  bool IsOpen() const { return order.orderStatus != OrderStatus::None; }
  bool Is(OrderStatus status) const { return order.orderStatus == status; }

  // --- What the player decides. Who pays does so before.
  void SetCurrentSelectedClient(int id);
  // The first of the ordinary clients wants just this: for tutorials.
  void SetFirstOrder(std::vector<int> order);
  void DoOnOrderAccept();
  void DoOnOrderReject();
  void DoOnInstantOrder();
  void DoOnOrderCancel();
  void DoOnClaimed(GameUpgradeCostSource paidBy = GameUpgradeCostSource::None);

  // --- What the building reports
  // Whether the order still needs more than what is under way.
  bool CanTruckStart() const;
  void TruckStarted(int amount);
  // So much of one kind hasn't arrived yet.
  int Missing(size_t kind) const;
  // How much of it the order took: a late truck brings more than it needs.
  int Deliver(int amount, size_t kind = 0);
  void BoxLoaded();

  // The VIP orders as the store sells them: each chapter has its own, and what was bought stays.
  std::string ProductId() const;
  // For subscribers, too.
  bool IsVipOrderFree() const;
  float GetOrderTimerValue() const;
  // Of the whole wait, 0 to 1, when the boat is so many seconds away.
  float GetProgress() const;
  IdleCurrency GetRewardAmount(int multiplier) const { return order.Client().clienRewardInfo.cashreward * multiplier; }
  std::string Speech(const HUB_ClientInfo& client) const;

 private:
  std::string ProductId(int chapter) const;
  bool OwnsVipOrders() const;
  void StartWaitTimer(float seconds);
  void OnTimerComplete();
  void SetAllClientData();
  // The player looks at this one, who speaks to him.
  void Select(int client);
  // All there is to say; what hasn't been heard for long comes first.
  std::vector<int> ThingsToSay() const;
  void PriceAnew();
  HUB_ClientInfo MakeClient(bool isVip) const;
  ClienRewardInfo MakeReward(int amount, bool isVip) const;
  void OnOrderCompleted();
  void SetStatus(OrderStatus status);
  int CompletedOrders() const { return StoredValue<int>(rules.scope, rules.completedKey, 1); }

  HubCallbacks callbacks;
  // How the next VIP wants to be won.
  bool isVipOrderAcceptWithRV = false;
};
