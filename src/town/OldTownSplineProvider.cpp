#include "town/OldTownSplineProvider.h"

#include "map/TownMap.h"

const TrashPilePathData& OldTownSplineProvider::GetPathData(int plotId) {
  const auto [found, isNew] = paths.try_emplace(plotId);
  if (!isNew) return found->second;
  const Ref<TownMap> map = TownMap::Instance();
  const RoadMap& roads = map->roads;
  TrashPilePathData& data = found->second;
  RoadMap::Stop exit = roads.NamedStop("depot exit");
  exit.direction = 0;
  RoadMap::Stop pickUp = roads.NearestStop(map->Plot(plotId).position);
  data.listOfPath.push_back(roads.Route(exit, pickUp));
  data.fromWaiting = roads.Route(roads.NamedStop("depot waiting"), pickUp);

  // From the pick-up point the truck goes on in the direction in which it came, until it has to turn off for the dump
  // yard or the hub.
  const float length = roads.Roads()[size_t(pickUp.road)].length,
              ahead = (pickUp.direction > 0 ? 1 - pickUp.part : pickUp.part) * length;
  const float onward = std::max(ahead * 0.3f, ahead - 12) / length;
  RoadMap::Stop crossing{pickUp.road, pickUp.part + onward * float(pickUp.direction), pickUp.direction};
  RoadMap::Stop gate = roads.NamedStop("dumpyard gate"), unload = roads.NamedStop("dumpyard unload"),
                door = roads.NamedStop("depot door"), hub = roads.NamedStop("trash hub");
  data.listOfPath.push_back(roads.Route(pickUp, crossing));
  data.listOfPath.push_back(roads.Route(crossing, gate));
  data.listOfPath.push_back(roads.Route(gate, unload));
  data.listOfPath.push_back(roads.Route(unload, door));
  data.listOfPath.push_back(roads.Route(crossing, hub));
  data.listOfPath.push_back(roads.Route(hub, door));
  return data;
}

const Spline& OldTownSplineProvider::waitingPath() {
  if (waiting.IsEmpty()) {
    const RoadMap& roads = TownMap::Instance()->roads;
    RoadMap::Stop exit = roads.NamedStop("depot exit"), place = roads.NamedStop("depot waiting");
    exit.direction = 0;
    waiting = roads.Route(exit, place);
  }
  return waiting;
}
