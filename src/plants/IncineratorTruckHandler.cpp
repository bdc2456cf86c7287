#include "plants/IncineratorTruckHandler.h"

#include "map/TownMap.h"
#include "plants/Data_DumpYard.h"
#include "plants/Data_Separation.h"
#include "plants/Data_incinerator.h"
#include "plants/DumpYard.h"

Routine Incinerator_TruckType::Load() {
  capacityToPick = Data_incinerator::Instance()->GetCurrentCapacity();
  return Data_DumpYard::Instance()->Load(*this,
                                         [this] { return DumpYard::Instance()->DecreaseDumpYardTon(capacityToPick); });
}

static bool TakeTrash() {
  const Ref<DumpYard> yard = DumpYard::Instance();
  if (!yard->CanStartIncineratorTruckForDumpYard()) return false;
  ++yard->totalIncineratorTruckStartedForDumpYard;
  return true;
}

// From the parking place or the fire to the load, and back to the bunker.
static Fleet::Ways WaysTo(RoadMap::Stop load) {
  const RoadMap& roads = TownMap::Instance()->roads;
  RoadMap::Stop parking = roads.NamedStop("incinerator park"), bunker = roads.NamedStop("incinerator burn");
  const RoadMap::Stop fire = roads.NamedStop("incinerator out");
  return {.toLoad = roads.Route(parking, load),
          .loaded = roads.Route(load, bunker),
          .home = roads.Route(fire, parking),
          .again = roads.Route(fire, load)};
}

void IncineratorTruckHandler::OnCreate() {
  Data_incinerator::Instance()->fleet =
      Add<Fleet>(Fleet::Rules{.ways = WaysTo(TownMap::Instance()->roads.NamedStop("plant load")),
                              .make = [this] { return Create<Incinerator_TruckType>(); },
                              .takeWork = TakeTrash,
                              .gap = [] { return 10 / Data_incinerator::Instance()->truckSpeedInFTUE; }});
}

static BoxStack& Boxes() { return Data_Separation::Instance()->box_Incinerator; }

Routine Incinerator_TruckType_2::Load() {
  // When boxes have to be piled on top of each other, a truck takes several at once.
  constexpr int onGround = 8, most = 3;
  int boxes = 1;
  while (boxes < most && Boxes().Waiting() > onGround && Boxes().Reserve()) ++boxes;
  capacityToPick = float(boxes);
  return Boxes().Load(this, boxes);
}

void Incinerator_TruckType_2::OnBurnt() { Boxes().OnDelivered(int(capacityToPick)); }

void IncineratorTruckhandler_2::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  RoadMap::Stop boxes = map->StopAt("separation plant", "boxes load");
  Fleet::Ways ways = WaysTo(boxes);
  ways.SetWaitingPlace(map->roads, map->roads.NamedStop("incinerator park"),
                       map->StopAt("separation plant", "box trucks wait", 0), boxes);
  Data_incinerator::Instance()->fleet =
      Add<Fleet>(Fleet::Rules{.ways = ways,
                              .make = [this] { return Create<Incinerator_TruckType_2>(); },
                              .takeWork = [] { return Boxes().Reserve(); }});
}
