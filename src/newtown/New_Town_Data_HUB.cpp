#include "newtown/New_Town_Data_HUB.h"

#include "hubs/MainOrderScreenView.h"
#include "hubs/ShowOrders.h"
#include "map/TownMap.h"
#include "missions/MissionTargets.h"
#include "ui/BottomHUD.h"

static constexpr const char* site = "harbour hub";

namespace {
struct New_Town_MainOrderScreenView : MainOrderScreenView {
  New_Town_MainOrderScreenView() : MainOrderScreenView(New_Town_Data_HUB::Instance()->orders) {}
};
}  // namespace

static HubDescription Description() {
  HubDescription hub{.scope = "p4_trash_hub_2",
                     .orderKey = "New_Town_TrashHUB_OrderData",
                     .timerKey = "new_town_trash_hub_order_timer",
                     .name = "new_town_trash_hub",
                     .building = "harbour_hub",
                     .color = "teal"};
  hub.hubType = HubType::New_Town_Hub;
  hub.placements.claimGems = "Gem_trashhub2orderclaim";
  hub.placements.claimAdvert = "Rv_trashhub2order2x";
  hub.reports.order = hub.name;
  hub.reports.claim = "trash_hub_2";
  hub.purchaseKey = "NEW_TOWN_TRASH_HUB_BIG_ORDER_IAP";
  hub.isShipped = hub.isDoneBeforeLoading = true;
  hub.pays = GameCurrencyChangeId::P3_New_Town_HUB;
  hub.reportClaim = &MissionEventHandler::TriggerOnTrashHub_2_OrderCompleted;
  return hub;
}

// --- The drones

void New_Town_TrashHub_Drone::OnCreate() {
  CarrierDrone::OnCreate();
  Start(Work());
}

Routine New_Town_TrashHub_Drone::Work() {
  const Ref<TownMap> map = TownMap::Instance();
  const Vec3 home = map->PlaceAt(site, "drones", number), boxes = CornerOf(map->PlaceAt(site, "boxes")),
             ship = CornerOf(map->PlaceAt(site, "boat"));
  SetPosition(home);
  const Ref<Model> pad = dock->Create<Model>("landing_pad");
  pad->SetPosition(home);
  pad->object->SetLocalScale(2);
  for (;;) {
    co_await Until([&] { return dock->ClaimBox(); });
    // They don't all take off at once.
    co_await GameSeconds(3 * float(number));
    do {
      co_await FlyTo(boxes, 8);
      dock->DecreaseBoxFororder();
      Show("built_wood");
      co_await FlyTo(ship, 13);
      Show("");
      dock->IncreaseBoxInBoat();
    } while (dock->ClaimBox());
    co_await FlyTo(home, 0);
    Rest();
  }
}

// --- The hub

void New_Town_Data_HUB::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  // The camera looks between hub and ship, so that both are seen.
  SetUp(map->PutUp(*object, site, "harbour_hub"),
        {.view = (map->PlaceAt(site, "boat") - map->Site(site).position) / 2, .zoom = 85});
  orders = Create<OrderHub>(Description());
}

void New_Town_Data_HUB::Init() {
  MissionTargets::Add(TaskType::P4_TrashHub2_Order, this, [this] { OpenOrders(); });
  dock = Create<HubDock>(orders, building, site);
  const size_t drones = TownMap::Instance()->Site(site).places.at("drones").size();
  for (int i = 0; i < int(drones); ++i) object->Parent()->Create<New_Town_TrashHub_Drone>(dock, i);
  ShowOrders(orders, building, "lighthouse", [this] { OpenOrders(); });
  orders->Open();
  dock->MakeMissingBoxes();
}

void New_Town_Data_HUB::OpenOrders() { BottomHUD::OpenOrderScreen<New_Town_MainOrderScreenView>(this); }
