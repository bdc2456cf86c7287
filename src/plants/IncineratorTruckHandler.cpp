#include "plants/IncineratorTruckHandler.h"

#include "core/GameManager.h"
#include "plants/Data_incinerator.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "town/TownMap.h"
#include "town/TruckSpeedBreaker.h"

namespace {
// So far beside one of the places at the bunker, and so far before the building.
Vec3 AtBunker(int place, float aside, float before) {
  return TownMap::From(TownMap::Instance()->Site("incinerator"), {-19.6f + 6.1f * float(place) + aside, 0, before});
}
constexpr float tipping = 18, driving = 30;
}  // namespace

void Incinerator_TruckType::OnCreate() {
  BaseTruck::OnCreate();
  Add<TruckSpeedBreaker>(this);
  truckSpeed = 9;
  Data_incinerator::Instance()->currentIncin_data.truckSpeed.onLevelUp.Add(this,
                                                                           [this] { PlayParticleOnSpeedUpgrade(); });
}

float Incinerator_TruckType::GetIndividualTruckSpeed() const { return Data_incinerator::Instance()->truckSpeedInFTUE; }

float Incinerator_TruckType::GetTruckSpeed_ByUpgrade() const {
  return Data_incinerator::Instance()->currentIncin_data.truckSpeed.Amount();
}

void Incinerator_TruckType::DisableAndAddToQueue() {
  isParked = true;
  listOfPath.clear();
  SetOut(false);
  IncineratorTruckHandler::Instance()->EnqueueHousingTruck(this);
}

void Incinerator_TruckType::GetDumpYardAndStart() {
  const IncineratorTruckHandler& fleet = *IncineratorTruckHandler::Instance();
  listOfPath = {std::exchange(isParked, false) ? fleet.fromParking : fleet.fromFire, fleet.toFire, fleet.toParking};
  truckType = TruckType::IncineratorToDumpoYard;
  BeginTrip();
}

void Incinerator_TruckType::OnReacheAtDestination() { Start(currentPath == 1 ? Load() : Burn()); }

Routine Incinerator_TruckType::Load() {
  Data_DumpYard::Instance()->StartTruckLoader();
  co_await GameSeconds(4);
  capacityToPick = Data_incinerator::Instance()->GetCurrentCapacity();
  tonsFromYard = DumpYard::Instance()->DecreaseDumpYardTon(capacityToPick);
  ShowLoad(true);
  FillBed(0.2f, 1, Data_incinerator::truckLoadingTime);
  co_await GameSeconds(1.3f);
  SetNextPathAndStart();
}

Tween Incinerator_TruckType::FillBed(float from, float to, float seconds) {
  return Animate(this, from, to, seconds, [load = body->Part("load")](float part) mutable {
    load.SetScale({1, part, 1});
  });
}

Tween Incinerator_TruckType::Manoeuvre(std::span<const Vec3> points, bool isBackwards) {
  const Spline way(points, 7);
  constexpr float pace = 12;
  return Animate(this, 0, way.Length(), way.Length() / pace, [this, way, isBackwards](float distance) {
    SetPosition(way.At(distance));
    object->LookAlong(way.DirectionAt(distance) * (isBackwards ? -1.0f : 1.0f));
  });
}

Tween Incinerator_TruckType::Pass(int place) {
  return Manoeuvre(std::array{Position(), AtBunker(place, 8, driving)}, false);
}

Tween Incinerator_TruckType::BackInto(int place) {
  return Manoeuvre(std::array{Position(), AtBunker(place, 0, driving), AtBunker(place, 0, tipping)}, true);
}

Tween Incinerator_TruckType::Leave(int place) {
  return Manoeuvre(std::array{Position(), AtBunker(place, 0, driving), listOfPath.back().At(0)}, false);
}

// Some trucks tip side by side; before the bunker one moves at a time.
Routine Incinerator_TruckType::Burn() {
  const Ref<Data_incinerator> data = Data_incinerator::Instance();
  const Ref<IncineratorTruckHandler> fleet = IncineratorTruckHandler::Instance();
  int place = 0;
  co_await Until([&] { return !fleet->manoeuvring && (place = fleet->FreePlace()) >= 0; });
  fleet->manoeuvring = fleet->atBunker[size_t(place)] = this;
  const Tween pass = Pass(place);
  co_await pass;
  const Tween back = BackInto(place);
  co_await back;
  fleet->manoeuvring = {};
  const float seconds = data->GetTruckUnloadingTime();
  data->SetBurning(true);
  TurnBed(0, -42, 0.5f);
  FillBed(1, 0.1f, seconds).Ease(Ease::Linear);
  co_await GameSeconds(seconds);
  data->SetBurning(false);
  ShowLoad(false);
  TurnBed(-42, 0, 0.5f);
  data->UpdateIncomeToCollect(capacityToPick);
  tonsFromYard = 0;
  co_await Until([&] { return !fleet->manoeuvring; });
  fleet->manoeuvring = this;
  const Tween leave = Leave(place);
  co_await leave;
  fleet->manoeuvring = fleet->atBunker[size_t(place)] = {};
  const Ref<DumpYard> yard = DumpYard::Instance();
  if (fleet->isTimeToRemoveTempTruck || !yard->CanStartIncineratorTruckForDumpYard()) {
    SetNextPathAndStart();
  } else {
    ++yard->totalIncineratorTruckStartedForDumpYard;
    GetDumpYardAndStart();
  }
}

void IncineratorTruckHandler::OnCreate() {
  const RoadMap& roads = TownMap::Instance()->roads;
  RoadMap::Stop parking = roads.NamedStop("incinerator park"), yard = roads.NamedStop("plant load"),
                bunker = roads.NamedStop("incinerator burn");
  const RoadMap::Stop fire = roads.NamedStop("incinerator out");
  fromParking = roads.Route(parking, yard);
  fromFire = roads.Route(fire, yard);
  toFire = roads.Route(yard, bunker);
  toParking = roads.Route(fire, parking);
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    if (Data_incinerator::Instance()->IsUnlocked()) InstantiateTruck_OnLaunch();
    Start(Dispatch());
  });
}

int IncineratorTruckHandler::FreePlace() const {
  const auto free = std::find(atBunker.begin(), atBunker.end(), Ref<Incinerator_TruckType>());
  return free == atBunker.end() ? -1 : int(free - atBunker.begin());
}

void IncineratorTruckHandler::InstantiateTruck_OnLaunch() {
  for (int i = Data_incinerator::Instance()->GetTotalTruckTogenerate(); i > 0; --i) InstantiateTruck();
}

void IncineratorTruckHandler::InstantiateTruck() { Create<Incinerator_TruckType>()->DisableAndAddToQueue(); }

void IncineratorTruckHandler::EnqueueHousingTruck(Ref<Incinerator_TruckType> truck) {
  if (std::exchange(isTimeToRemoveTempTruck, false)) return truck->Destroy();
  auto& parked = listOfIncineratorTruck;
  if (std::find(parked.begin(), parked.end(), truck) == parked.end()) parked.push_back(truck);
}

float IncineratorTruckHandler::TonsUnderWay() const {
  float tons = 0;
  for (const Ref<Incinerator_TruckType>& truck : object->FindAllBelow<Incinerator_TruckType>())
    tons += truck->tonsFromYard;
  return tons;
}

Routine IncineratorTruckHandler::Dispatch() {
  const Ref<DumpYard> yard = DumpYard::Instance();
  const RoadMap& roads = TownMap::Instance()->roads;
  const Vec3 parking = roads.Position(roads.NamedStop("incinerator park"));
  for (;;) {
    co_await Until([&] {
      return !listOfIncineratorTruck.empty() && yard->CanStartIncineratorTruckForDumpYard() &&
             BaseTruck::IsFree(parking);
    });
    const Ref<Incinerator_TruckType> truck = listOfIncineratorTruck.front();
    listOfIncineratorTruck.pop_front();
    ++yard->totalIncineratorTruckStartedForDumpYard;
    truck->GetDumpYardAndStart();
    co_await GameSeconds(10 / Data_incinerator::Instance()->truckSpeedInFTUE);
  }
}

void IncineratorTruckHandler::DeleteTruck() {
  isTimeToRemoveTempTruck = listOfIncineratorTruck.empty();
  if (isTimeToRemoveTempTruck) return;
  listOfIncineratorTruck.front()->Destroy();
  listOfIncineratorTruck.pop_front();
}
