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

// What the dump yard and the incinerator would earn with a ton of trash: clients have to pay more than that.
IdleCurrency YardAndFire();
// What the dump yard, the incinerator and the separation plant would earn: for goods that are made of sorted trash.
IdleCurrency YardFireAndSorting();

// A name that each description has to give: without it the code doesn't compile.
struct RequiredName {
  RequiredName(const char* name) : name(name) {}
  operator const char*() const { return name; }
  const char* name;
};

// What tells one hub from another. All that isn't set is as most hubs have it.
struct HubDescription {
  // The scope in which the hub is saved, the key of its running order, and the timer that waits for clients. Two hubs
  // with the same names would share an order.
  RequiredName scope, orderKey, timerKey;
  // The name of the hub's table of texts and of its tuning of order sizes.
  const char* name = "trash_hub";
  HubType hubType = HubType::Trash_Hub;
  HubPlacements placements{};
  HubReports reports{};
  // The model and the colour with which its screens show the hub.
  const char *building = "trash_hub", *color = "blue";
  // What brings the next clients, and whether it comes by water.
  const char* carrier = "cargo_boat";
  bool isOnWater = true;
  // Where the number of claimed orders is stored.
  const char* completedKey = "TrashHUB_CompletedOrder";
  // Where it is stored that the player has bought the hub's VIP orders.
  const char *purchaseScope = "p4_trash_hub_2", *purchaseKey = "TRASH_HUB_BIG_ORDER_IAP";

  // What clients order: an icon for each kind of goods. drawOrder says how much of each; without it clients want any
  // number of the only kind, at least "from" and less than "below".
  std::vector<std::string> goods{"trash"};
  std::function<std::vector<int>(int from, int below)> drawOrder;
  // The cash for each piece, what the VIP makes of it, and the two ends between which chance multiplies it.
  std::function<IdleCurrency()> unitPay = YardAndFire;
  std::function<IdleCurrency(const IdleCurrency& each)> vipPay{};
  std::array<float, 2> luck{1.5f, 2};
  // Clients pay more business cash the more orders were done: for each piece, or if this is true, once for a VIP's
  // order.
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
    // Nothing is wrong: goods are under way, and the player may send more. The title is then "under_way".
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

  // How the missions hear of a claimed order.
  void (MissionEventHandler::*reportClaim)() = nullptr;
  // The task of chase events for which the hub's orders count, if there is one.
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

  // --- What the player decides. If it costs something, that is paid before.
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
  // How much of one kind hasn't arrived yet.
  int Missing(size_t kind) const;
  // Goods have arrived. Returns how many of them the order took, as a late truck may bring more than it needs.
  int Deliver(int amount, size_t kind = 0);
  void BoxLoaded();

  // The product that sells this hub's VIP orders. Each chapter has its own; one that was bought earlier still counts.
  std::string ProductId() const;
  // Whether the player has bought the VIP orders or has a subscription.
  bool IsVipOrderFree() const;
  float GetOrderTimerValue() const;
  // How much of the order has arrived, or is on board where it is shipped: 0 to 1.
  float GetProgress() const;
  IdleCurrency GetRewardAmount(int multiplier) const { return order.Client().clienRewardInfo.cashreward * multiplier; }
  std::string Speech(const HUB_ClientInfo& client) const;

 private:
  std::string ProductId(int chapter) const;
  bool OwnsVipOrders() const;
  void StartWaitTimer(float seconds);
  void OnTimerComplete();
  void SetAllClientData();
  // The player looks at this client, who then says something.
  void Select(int client);
  // The numbers of all that this hub's clients can say. What the player hasn't heard for longest comes first.
  std::vector<int> ThingsToSay() const;
  void PriceAnew();
  HUB_ClientInfo MakeClient(bool isVip) const;
  ClienRewardInfo MakeReward(int amount, bool isVip) const;
  void OnOrderCompleted();
  void SetStatus(OrderStatus status);
  int CompletedOrders() const { return StoredValue<int>(rules.scope, rules.completedKey, 1); }

  HubCallbacks callbacks;
  // Whether the last VIP wanted an advert. The next one wants gems then, and so on in turns.
  bool isVipOrderAcceptWithRV = false;
};
