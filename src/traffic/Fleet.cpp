#include "traffic/Fleet.h"

#include "traffic/TruckSpeedBreaker.h"

void FleetTruck::OnCreate() {
  BaseTruck::OnCreate();
  Add<TruckSpeedBreaker>(this);
  if (speed) speed->onLevelUp.Add(this, [this] { PlayParticleOnSpeedUpgrade(); });
}

std::vector<Spline> FleetTruck::FindWays() {
  const Fleet::Ways& ways = fleet->GetWays();
  std::vector<Spline> found{place == Place::Home      ? ways.toLoad
                            : place == Place::Waiting ? ways.fromWaiting
                                                      : ways.again,
                            ways.loaded};
  if (!ways.home.IsEmpty()) found.push_back(ways.home);
  return found;
}

void FleetTruck::BeginWork() {
  hasWorked = true;
  listOfPath = FindWays();
  BeginTrip();
  if (std::exchange(place, Place::Underway) == Place::Waiting) Start(PullOut());
}

void FleetTruck::GoWaiting() {
  listOfPath = {fleet->GetWays().toWaiting};
  BeginTrip();
}

void FleetTruck::Park() {
  place = Place::Home;
  listOfPath.clear();
  SetOut(false);
  fleet->Enqueue(this);
}

void FleetTruck::OnReacheAtFinalDestination() {
  if (listOfPath.size() == 1) {
    place = Place::Waiting;
    // Others may have to pass.
    PullOver();
  } else if (listOfPath.size() == 2) {
    ++currentPath;
    Start(Work());
  } else {
    Park();
  }
}

Routine FleetTruck::Work() {
  const bool isLoading = currentPath == 1;
  if (isLoading || currentPath + 1 < int(listOfPath.size())) {
    isLoading ? co_await Load() : co_await StopOver();
    co_return SetNextPathAndStart();
  }
  co_await Unload();
  if (!fleet->GetWays().again.IsEmpty() && fleet->TakeWorkOnTheWay()) {
    place = Place::Unloaded;
    BeginWork();
  } else if (fleet->GetWays().home.IsEmpty()) {
    Park();
  } else {
    SetNextPathAndStart();
  }
}

void FleetTruck::StandAtHome() {
  const Spline& way = fleet->GetWays().toLoad;
  StayInSight();
  SetPosition(way.At(0));
  object->LookAlong(way.DirectionAt(0));
}

float FleetTruck::TonsUnderWay() {
  float tons = 0;
  for (const BaseTruck* truck : TruckStorage::Active) {
    if (const FleetTruck* member = dynamic_cast<const FleetTruck*>(truck)) tons += member->tonsFromYard;
  }
  return tons;
}

Tween FleetTruck::FillBed(float from, float to, float seconds) {
  return Animate(this, from, to, seconds, [load = body->Part("load")](float part) mutable {
    load.SetScale({1, part, 1});
  });
}

void Fleet::Ways::SetWaitingPlace(const RoadMap& roads, const RoadMap::Stop& home, RoadMap::Stop place,
                                  RoadMap::Stop load) {
  toWaiting = roads.Route(home, place);
  fromWaiting = roads.Route(place, load);
}

void Fleet::InstantiateTruck(int count) {
  // A damaged save may ask for any number.
  constexpr int most = 50;
  for (count = std::min(count, most); count > 0; --count) {
    const Ref<FleetTruck> truck = rules.make();
    truck->fleet = this;
    truck->truckIndex = made++;
    truck->Park();
  }
}

void Fleet::Enqueue(const Ref<FleetTruck>& truck) {
  if (std::exchange(isOneLeaving, false)) return truck->Destroy();
  parked.push_back(truck);
}

void Fleet::DeleteTruck() {
  isOneLeaving = parked.empty();
  if (isOneLeaving) return;
  parked.front()->Destroy();
  parked.pop_front();
}

Routine Fleet::Dispatch() {
  const Vec3 home = rules.ways.toLoad.At(0);
  for (;;) {
    co_await Until([&] { return !parked.empty() && BaseTruck::IsFree(home); });
    const bool hasWork = rules.takeWork();
    if (!hasWork && rules.ways.toWaiting.IsEmpty()) {
      co_await GameSeconds(0.2f);
      continue;
    }
    const Ref<FleetTruck> truck = parked.front();
    parked.pop_front();
    if (!hasWork) {
      waiting = truck;
      truck->GoWaiting();
      co_await Until([&] { return truck->IsWaiting() && rules.takeWork(); });
      waiting = {};
    }
    truck->BeginWork();
    co_await GameSeconds(rules.gap());
  }
}
