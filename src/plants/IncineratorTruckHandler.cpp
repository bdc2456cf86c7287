#include "plants/IncineratorTruckHandler.h"

#include "core/GameManager.h"
#include "plants/Data_incinerator.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "town/TownMap.h"
#include "town/TruckSpeedBreaker.h"

namespace {
// The ways of this fleet: to the yard from the parking place or from the fire, back to where it waits for the fire, on to it, and home.
struct Ways {
  Spline fromParking, fromFire, toBend, toFire, toParking;
};
Ways FindWays() {
  const RoadMap& roads = TownMap::Instance()->roads;
  RoadMap::Stop parking = roads.NamedStop("incinerator park"), yard = roads.NamedStop("plant load"), fire = roads.NamedStop("incinerator burn");
  RoadMap::Stop bend = roads.NamedStop("haul back 2");
  bend.part = 0.8f;
  Ways ways;
  RoadMap::Stop there = yard, back = fire, home = parking;
  ways.fromParking = roads.Route(parking, there);
  ways.toBend = roads.Route(yard, bend);
  ways.toFire = roads.Route(bend, back);
  ways.toParking = roads.Route(fire, home);
  ways.fromFire = roads.Route(fire, there);
  return ways;
}
}  // namespace

void Incinerator_TruckType::OnCreate() {
  BaseTruck::OnCreate();
  Add<TruckSpeedBreaker>(this);
  truckSpeed = 12;
  Data_incinerator::Instance()->currentIncin_data.truckSpeed.onLevelUp.Add(this, [this] { PlayParticleOnSpeedUpgrade(); });
}

float Incinerator_TruckType::GetIndividualTruckSpeed() const { return Data_incinerator::Instance()->truckSpeedInFTUE; }

float Incinerator_TruckType::GetTruckSpeed_ByUpgrade() const { return Data_incinerator::Instance()->currentIncin_data.truckSpeed.Amount(); }

void Incinerator_TruckType::DisableAndAddToQueue() {
  isParked = true;
  listOfPath.clear();
  SetOut(false);
  IncineratorTruckHandler::Instance()->EnqueueHousingTruck(this);
}

void Incinerator_TruckType::GetDumpYardAndStart() {
  const Ways ways = FindWays();
  listOfPath = {std::exchange(isParked, false) ? ways.fromParking : ways.fromFire, ways.toBend, ways.toFire, ways.toParking};
  truckType = TruckType::IncineratorToDumpoYard;
  currentPath = 0;
  body->Part("load").SetShown(false);
  SetOut(true);
  SetNextPathAndStart();
}

void Incinerator_TruckType::OnReacheAtDestination() {
  Start(currentPath == 1 ? Load() : currentPath == 2 ? WaitForFire() : Burn());
}

Routine Incinerator_TruckType::Load() {
  Data_DumpYard::Instance()->StartTruckLoader();
  co_await GameSeconds(4);
  capacityToPick = Data_incinerator::Instance()->GetCurrentCapacity();
  DumpYard::Instance()->DecreaseDumpYardTon(capacityToPick);
  body->Part("load").SetShown(true);
  ModelPart load = body->Part("load");
  Animate(this, 0.2f, 1, Data_incinerator::truckLoadingTime, [load](float part) mutable { load.SetScale({1, part, 1}); });
  co_await GameSeconds(1.3f);
  SetNextPathAndStart();
}

// The one before the fire backs up and needs the lane behind it.
Routine Incinerator_TruckType::WaitForFire() {
  Ref<Incinerator_TruckType>& first = IncineratorTruckHandler::Instance()->truckAtFire;
  co_await Until([&] { return !first; });
  first = this;
  SetNextPathAndStart();
}

Routine Incinerator_TruckType::Burn() {
  const Ref<Data_incinerator> data = Data_incinerator::Instance();
  const float seconds = data->GetTruckUnloadingTime();
  ModelPart bed = body->Part("bed"), load = body->Part("load");
  // It backs up to the bunker.
  const Vec3 lane = Position();
  const Tween back = Move(this, object->World().Point({0, 0, -10}), 1);
  co_await back;
  data->SetBurning(true);
  Animate(this, 0, -42, 0.5f, [bed](float degrees) mutable { bed.SetTurn({degrees, 0, 0}); });
  Animate(this, 1, 0.1f, seconds, [load](float part) mutable { load.SetScale({1, part, 1}); }).Ease(Ease::Linear);
  co_await GameSeconds(seconds);
  data->SetBurning(false);
  load.SetShown(false);
  Animate(this, -42, 0, 0.5f, [bed](float degrees) mutable { bed.SetTurn({degrees, 0, 0}); });
  data->UpdateIncomeToCollect(capacityToPick);
  IncineratorTruckHandler::Instance()->truckAtFire = {};
  const Tween forward = Move(this, lane, 0.9f);
  co_await forward;
  const Ref<DumpYard> yard = DumpYard::Instance();
  if (IncineratorTruckHandler::Instance()->isTimeToRemoveTempTruck || !yard->CanStartIncineratorTruckForDumpYard()) {
    SetNextPathAndStart();
  } else {
    ++yard->totalIncineratorTruckStartedForDumpYard;
    GetDumpYardAndStart();
  }
}

void IncineratorTruckHandler::OnCreate() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    if (Data_incinerator::Instance()->IsUnlocked()) InstantiateTruck_OnLaunch();
    Start(Dispatch());
  });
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

Routine IncineratorTruckHandler::Dispatch() {
  const Ref<DumpYard> yard = DumpYard::Instance();
  for (;;) {
    co_await Until([&] { return !listOfIncineratorTruck.empty() && yard->CanStartIncineratorTruckForDumpYard(); });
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
