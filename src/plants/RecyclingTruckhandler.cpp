#include "plants/RecyclingTruckhandler.h"

#include "core/App.h"
#include "plants/Data_Recycling.h"
#include "plants/Data_Separation.h"
#include "progression/PrestigeHandler.h"
#include "save/ScopeExtensions.h"
#include "town/TownMap.h"

static BoxStack& Boxes() { return Data_Separation::Instance()->box_Recycle; }

Recycling_TruckType::Recycling_TruckType()
    : FleetTruck("truck_recycling", &Data_Recycling::Instance()->currentSepa_data.truckSpeed) {}

Routine Recycling_TruckType::Load() { return Boxes().Load(this); }

Routine Recycling_TruckType::Unload() {
  TurnBed(0, -42, 0.5f);
  co_await GameSeconds(1.2f);
  ShowLoad(false);
  Boxes().OnDelivered();
  Data_Recycling::Instance()->UpdateIncomeToCollect();
  const Ref<RecyclingTruckhandler> plant = RecyclingTruckhandler::Instance();
  plant->Start(plant->Recycle());
  TurnBed(-42, 0, 0.5f);
  co_await GameSeconds(0.8f);
}

Routine Bottle_TruckType::Load() {
  co_await GameSeconds(1.5f);
  const Ref<RecyclingTruckhandler> plant = RecyclingTruckhandler::Instance();
  plant->TakeGoods();
  // There is room for more if nobody else comes for it.
  for (int more = 0; more < 2 && plant->ReserveGoods(); ++more) plant->TakeGoods();
  ShowLoad(true);
  co_await GameSeconds(1);
}

// Out of sight.
Routine Bottle_TruckType::Unload() { co_await NextFrame(); }

void RecycleHubForkliftView::OnCreate() {
  object->SetLocalScale(TownMap::truckScale);
  body = Add<Model>("forklift");
  body->Part("load").SetShown(false);
  follower = Add<Follower>();
  SetPosition(ways[0].At(0));
}

void RecycleHubForkliftView::StartPickup(std::function<void()> onPickUp, std::function<void()> onDelivery) {
  isWorking = true;
  Start(Work(std::move(onPickUp), std::move(onDelivery)));
}

Routine RecycleHubForkliftView::Work(std::function<void()> onPickUp, std::function<void()> onDelivery) {
  constexpr float pace = 9;
  co_await follower->Run(ways[0], ways[0].Length() / pace);
  onPickUp();
  body->Part("load").SetShown(true);
  co_await GameSeconds(1);
  co_await follower->Run(ways[1], ways[1].Length() / pace);
  body->Part("load").SetShown(false);
  onDelivery();
  co_await GameSeconds(1);
  co_await follower->Run(ways[2], ways[2].Length() / pace);
  isWorking = false;
}

void RecyclingTruckhandler::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  const RoadMap& roads = map->roads;
  RoadMap::Stop boxes = map->StopAt("separation plant", "boxes load"),
                tips = map->StopAt("recycling plant", "boxes tip");
  const Spline toBoxes = roads.Route(tips, boxes);
  fleet = Add<Fleet>(Fleet::Rules{.ways = {.toLoad = toBoxes, .loaded = roads.Route(boxes, tips), .again = toBoxes},
                                  .make = [this]() -> Ref<FleetTruck> { return Create<Recycling_TruckType>(); },
                                  .takeWork = [] { return Boxes().Reserve(); }});
  if (PrestigeHandler::CurrentPrestigeLevel() == 1) {
    RoadMap::Stop outside = roads.NamedStop("far west N2"), goods = map->StopAt("recycling plant", "bottle trucks");
    const Spline in = roads.Route(outside, goods);
    bottleTrucks = Add<Fleet>(Fleet::Rules{.ways = {.toLoad = in, .loaded = roads.Route(goods, outside)},
                                           .make = [this]() -> Ref<FleetTruck> { return Create<Bottle_TruckType>(); },
                                           .takeWork = [this] { return ReserveGoods(); }});
  } else {
    const std::vector<Vec3>& way = map->Way("forklift from recycling to the warehouse");
    const Vec3 home = map->PlaceAt("recycling plant", "forklift"), goods = way.front(), store = way.back();
    forklift = Create<RecycleHubForkliftView>(
        std::array{Spline(home, goods), Spline(way, 3), Spline(std::array{store, home}, 3)});
  }
}

void RecyclingTruckhandler::Init() {
  belt = Data_Recycling::Instance()->building->Add<Belt>(Data_Recycling::Instance()->building, 4.0f);
  stock = RecyclingExtension::GetRecyclingObject("goods", stock);
  for (int& goods : stock) goods = std::clamp(goods, 0, 1000);
  App::KeepSaved(this, [this] { RecyclingExtension::SetRecyclingObject("goods", stock); });
  ShowStock();
}

void RecyclingTruckhandler::InstantiateTruck() {
  fleet->InstantiateTruck(5);
  if (bottleTrucks) bottleTrucks->InstantiateTruck(3);
  if (forklift) Every(Clock::Game, 1, 1, [this] { CheckStockAndStartTrip(); });
}

Routine RecyclingTruckhandler::Recycle() {
  const Ref<Data_Recycling> plant = Data_Recycling::Instance();
  const size_t goods = size_t(currentTurn++ % 3);
  ++working;
  belt->SetRunning(true);
  co_await GameSeconds(2 + plant->currentSepa_data.processing.Amount());
  belt->SetRunning(--working > 0);
  ++stock[goods];
  ShowStock();
  if (bottleTrucks) plant->UpdateIncomeToCollect();
}

void RecyclingTruckhandler::ShowStock() {
  const Ref<Model> plant = Data_Recycling::Instance()->building;
  const char* const names[] = {"brick", "wood", "glass"};
  for (size_t i = 0; i < stock.size(); ++i) plant->ShowFirst(names[i], stock[i]);
}

bool RecyclingTruckhandler::ReserveGoods() {
  if (std::accumulate(stock.begin(), stock.end(), 0) <= reserved) return false;
  ++reserved;
  return true;
}

WareHouseTruckTypeEnum RecyclingTruckhandler::TakeGoods() {
  reserved = std::max(0, reserved - 1);
  const auto most = std::max_element(stock.begin(), stock.end());
  --*most;
  ShowStock();
  return WareHouseTruckTypeEnum(most - stock.begin());
}

void RecyclingTruckhandler::CheckStockAndStartTrip() {
  if (forklift->IsWorking() || !ReserveGoods()) return;
  const auto carried = std::make_shared<WareHouseTruckTypeEnum>();
  forklift->StartPickup(
      [this, carried] {
        Data_Recycling::Instance()->UpdateIncomeToCollect();
        *carried = TakeGoods();
      },
      [this, carried] { onDelivered.Raise(*carried); });
}
