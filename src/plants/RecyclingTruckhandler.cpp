#include "plants/RecyclingTruckhandler.h"

#include "buildings/GoodsStacks.h"
#include "core/App.h"
#include "core/GameChapter.h"
#include "engine/Particles.h"
#include "map/TownMap.h"
#include "plants/Data_Recycling.h"
#include "plants/Data_Separation.h"
#include "save/ScopeExtensions.h"

static BoxStack& Boxes() { return Data_Separation::Instance()->box_Recycle; }

Recycling_TruckType::Recycling_TruckType()
    : FleetTruck("truck_recycling", &Data_Recycling::Instance()->currentSepa_data.truckSpeed) {}

Routine Recycling_TruckType::Load() { return Boxes().Load(this); }

Routine Recycling_TruckType::Unload() {
  const Ref<RecyclingTruckhandler> plant = RecyclingTruckhandler::Instance();
  co_await Until([&] { return plant->HasRoomForBox(); });
  TurnBed(0, -42, 0.5f);
  co_await GameSeconds(1.2f);
  ShowLoad(false);
  Boxes().OnDelivered();
  Data_Recycling::Instance()->UpdateIncomeToCollect();
  plant->Start(plant->Recycle());
  TurnBed(-42, 0, 0.5f);
  co_await GameSeconds(0.8f);
}

Routine Bottle_TruckType::Load() {
  const Ref<RecyclingTruckhandler> plant = RecyclingTruckhandler::Instance();
  co_await GameSeconds(1.5f);
  const WareHouseTruckTypeEnum goods = plant->Fullest();
  plant->TakeGoods(goods);
  // The truck takes up to five more of the same, unless they are kept for others.
  for (int more = 0; more < 5 && plant->Stock(goods) > 0 && plant->ReserveGoods(); ++more) plant->TakeGoods(goods);
  GoodsStacks::ShowLoad(body, goods);
  ShowLoad(true);
  Jolt();
  co_await GameSeconds(1);
}

// The truck has left the town, where nobody sees it unload.
Routine Bottle_TruckType::Unload() { co_await NextFrame(); }

float RecycleHubForkliftView::Pace() const {
  return Forklift::Pace() * Data_Recycling::Instance()->currentSepa_data.truckSpeed.Amount();
}

void RecycleHubForkliftView::StartPickup(Trip trip) {
  isWorking = true;
  Start(Work(std::move(trip)));
}

Routine RecycleHubForkliftView::Work(Trip trip) {
  // It drives along the plant's side, and turns in where it has to.
  const auto beside = [&](Vec3 place) { return home + front * Dot(place - home, front); };
  const Vec3 first = beside(trip.from), yard = trip.to + front * 10, second = beside(yard);
  std::vector<Vec3> way{first, trip.from + aside * 5.2f};
  co_await Drive(way);
  trip.onPickUp();
  ShowLoad(trip.goods);
  co_await GameSeconds(1);
  way = {first, first + front * 5};
  co_await Drive(way, true);
  way = {second, yard, trip.to + front * 5.2f};
  co_await Drive(way);
  ShowLoad(WareHouseTruckTypeEnum::None);
  trip.onDelivery();
  co_await GameSeconds(1);
  way = {yard, yard - aside * 6};
  co_await Drive(way, true);
  way = {second, home};
  co_await Drive(way);
  isWorking = false;
}

void RecyclingTruckhandler::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  const RoadMap& roads = map->roads;
  RoadMap::Stop boxStop = map->StopAt("separation plant", "boxes load"),
                tips = map->StopAt("recycling plant", "boxes tip");
  const Spline toBoxes = roads.Route(tips, boxStop);
  Fleet::Ways ways{.toLoad = toBoxes, .loaded = roads.Route(boxStop, tips), .again = toBoxes};
  ways.SetWaitingPlace(roads, tips, map->StopAt("separation plant", "box trucks wait", 1), boxStop);
  fleet = Add<Fleet>(Fleet::Rules{.ways = ways,
                                  .make = [this] { return Create<Recycling_TruckType>(); },
                                  .takeWork = [] { return Boxes().Reserve(); }});
  if (GameChapter::CurrentPrestigeLevel() == 1) {
    RoadMap::Stop outside = roads.NamedStop("far west N2"), goods = map->StopAt("recycling plant", "bottle trucks", 0);
    const Spline in = roads.Route(outside, goods);
    Fleet::Ways out{.toLoad = in, .loaded = roads.Route(goods, outside)};
    out.SetWaitingPlace(roads, outside, map->StopAt("recycling plant", "bottle trucks", 1), goods);
    bottleTrucks = Add<Fleet>(Fleet::Rules{.ways = out,
                                           .make = [this] { return Create<Bottle_TruckType>(); },
                                           .takeWork = [this] { return ReserveGoods(); }});
  } else {
    forklift = Create<RecycleHubForkliftView>();
  }
  // Three bales lie side by side between the walls of the bin.
  inputStorage = Create<ConversionFac_WaitArea>("bale", 3, 2, 2.6f);
  const TownMap::Ground& plant = map->Site("recycling plant");
  inputStorage->SetPosition(TownMap::From(plant, {-10.7f, 0, 15}));
  inputStorage->object->SetLocalTurn({0, plant.turn, 0});
  stacks = Create<GoodsStacks>("recycling plant");
}

void RecyclingTruckhandler::Init() {
  const Ref<Model> plant = Data_Recycling::Instance()->building;
  boxBelt = plant->Add<Belt>(plant, Belt::Rules{.length = 4.6f, .wheel = "wheel"});
  goodsBelt = plant->Add<Belt>(plant, Belt::Rules{.length = 4.6f, .thing = "out", .things = 3});
  press = plant->Add<Animator>("recycling");
  press->Play("Press");
  press->speed = 0;
  stock = RecyclingExtension::GetRecyclingObject("goods", stock);
  for (int& goods : stock) goods = std::clamp(goods, 0, 1000);
  stacks->Show({stock.begin(), stock.end()});
  const StoredValue<int> savedBoxes{"recycling", "boxes"};
  for (int left = std::clamp(int(savedBoxes), 0, 100); left > 0; --left) Start(Recycle());
  App::KeepSaved(this, [this, savedBoxes] {
    RecyclingExtension::SetRecyclingObject("goods", stock);
    savedBoxes = boxes;
  });
  Deliver();
}

void RecyclingTruckhandler::InstantiateTruck() {
  fleet->InstantiateTruck(5);
  if (bottleTrucks) bottleTrucks->InstantiateTruck(3);
  if (forklift) Every(Clock::Game, 1, 1, [this] { CheckStockAndStartTrip(); });
}

Routine RecyclingTruckhandler::Recycle() {
  const Ref<Data_Recycling> plant = Data_Recycling::Instance();
  const size_t goods = size_t(currentTurn++ % 3);
  ++boxes;
  inputStorage->Show(++waiting);
  co_await GameSeconds(2);
  // There is only one press, so a box waits until it's free.
  co_await Until([this] { return working == 0; });
  inputStorage->Show(--waiting);
  SetWorking(++working > 0);
  co_await GameSeconds(plant->currentSepa_data.processing.Amount());
  SetWorking(--working > 0);
  --boxes;
  ++stock[goods];
  stacks->Show({stock.begin(), stock.end()});
  if (bottleTrucks) plant->UpdateIncomeToCollect();
}

void RecyclingTruckhandler::SetWorking(bool works) {
  const Ref<Data_Recycling> plant = Data_Recycling::Instance();
  const float speed = works ? plant->currentSepa_data.GetFinalProcessingSpeedOfManager() : 0;
  boxBelt->Run(speed);
  goodsBelt->Run(speed);
  press->speed = speed;
  if (smoke.empty()) smoke = AddParticles(plant->building, "smoke", "stack_smoke");
  for (const Ref<Particles>& stack : smoke) works ? stack->Play() : stack->Stop();
}

bool RecyclingTruckhandler::ReserveGoods() {
  if (std::accumulate(stock.begin(), stock.end(), 0) <= reserved) return false;
  ++reserved;
  return true;
}

WareHouseTruckTypeEnum RecyclingTruckhandler::Fullest() const {
  using enum WareHouseTruckTypeEnum;
  return std::max({Brick, Glass, Wood}, [this](auto less, auto more) { return Stock(less) < Stock(more); });
}

void RecyclingTruckhandler::TakeGoods(WareHouseTruckTypeEnum goods) {
  reserved = std::max(0, reserved - 1);
  --stock[size_t(goods)];
  stacks->Show({stock.begin(), stock.end()});
}

void RecyclingTruckhandler::CheckStockAndStartTrip() {
  if (forklift->IsWorking() || !ReserveGoods()) return;
  const WareHouseTruckTypeEnum goods = Fullest();
  const auto place = [goods](const char* site) { return TownMap::Instance()->PlaceAt(site, "goods", int(goods)); };
  forklift->StartPickup({.goods = goods,
                         .from = place("recycling plant"),
                         .to = place("materials warehouse"),
                         .onPickUp =
                             [this, goods] {
                               Data_Recycling::Instance()->UpdateIncomeToCollect();
                               TakeGoods(goods);
                               carried = int(goods);
                             },
                         .onDelivery = [this] { Deliver(); }});
}

void RecyclingTruckhandler::Deliver() {
  const auto goods = WareHouseTruckTypeEnum(std::clamp<int>(carried, 0, int(WareHouseTruckTypeEnum::None)));
  carried = int(WareHouseTruckTypeEnum::None);
  if (goods != WareHouseTruckTypeEnum::None) onDelivered.Raise(goods);
}
