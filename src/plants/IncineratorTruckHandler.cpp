#include "plants/IncineratorTruckHandler.h"

#include "core/GameManager.h"
#include "plants/Data_incinerator.h"
#include "town/DumpYard.h"
#include "town/TownMap.h"

Routine Incinerator_TruckType::Load() {
  capacityToPick = Data_incinerator::Instance()->GetCurrentCapacity();
  return LoadAtDumpYard([this] { return DumpYard::Instance()->DecreaseDumpYardTon(capacityToPick); });
}

static bool TakeWork() {
  const Ref<DumpYard> yard = DumpYard::Instance();
  if (!yard->CanStartIncineratorTruckForDumpYard()) return false;
  ++yard->totalIncineratorTruckStartedForDumpYard;
  return true;
}

void IncineratorTruckHandler::OnCreate() {
  const RoadMap& roads = TownMap::Instance()->roads;
  RoadMap::Stop parking = roads.NamedStop("incinerator park"), yard = roads.NamedStop("plant load"),
                bunker = roads.NamedStop("incinerator burn");
  const RoadMap::Stop fire = roads.NamedStop("incinerator out");
  fleet = Add<Fleet>(Fleet::Rules{.ways = {.toLoad = roads.Route(parking, yard),
                                           .loaded = roads.Route(yard, bunker),
                                           .home = roads.Route(fire, parking),
                                           .again = roads.Route(fire, yard)},
                                  .make = [this]() -> Ref<FleetTruck> { return Create<Incinerator_TruckType>(); },
                                  .takeWork = TakeWork,
                                  .gap = [] { return 10 / Data_incinerator::Instance()->truckSpeedInFTUE; }});
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    if (Data_incinerator::Instance()->IsUnlocked()) InstantiateTruck_OnLaunch();
  });
}

void IncineratorTruckHandler::InstantiateTruck_OnLaunch() {
  fleet->InstantiateTruck(Data_incinerator::Instance()->GetTotalTruckTogenerate());
}
