#include "town/TownMap.h"

#include "core/ScriptableObjectProvider.h"

TownMap::TownMap() : roads(town) {
  struct PlaceRecord {
    int id = -1;
    std::array<float, 2> at{};
    float turn = 0;
    LOCAL_FIELDS(id, at, turn)
  };
  struct Record {
    std::vector<PlaceRecord> plots;
    std::map<std::string, PlaceRecord> sites;
    LOCAL_FIELDS(plots, sites)
  } record;
  Content::Load(record, std::string("towns/") + town);
  // The town's grid is turned against the world, and so are its houses.
  const auto place = [&](const PlaceRecord& read) {
    return Place{roads.FromGrid({read.at[0], read.at[1]}), read.turn - roads.turn};
  };
  plots.resize(plotCount);
  std::vector<bool> isSet(plotCount);
  for (const PlaceRecord& read : record.plots) {
    if (read.id < 0 || read.id >= plotCount)
      throw std::runtime_error(fmt::format("towns/{}.json: there is no plot {}", town, read.id));
    plots[size_t(read.id)] = place(read);
    isSet[size_t(read.id)] = true;
  }
  const auto missing = std::find(isSet.begin(), isSet.end(), false);
  if (missing != isSet.end())
    throw std::runtime_error(fmt::format("towns/{}.json: plot {} is missing", town, missing - isSet.begin()));
  for (const auto& [name, read] : record.sites) sites[name] = place(read);
}

const TownMap::Place& TownMap::Site(const std::string& name) const {
  const auto found = sites.find(name);
  if (found == sites.end()) throw std::runtime_error(fmt::format("towns/{}.json has no site {}", town, name));
  return found->second;
}

Ref<Model> TownMap::PutUp(Object& building, const std::string& site, const std::string& model) const {
  const Place& place = Site(site);
  building.SetLocalPosition(place.position);
  building.SetLocalTurn({0, place.turn, 0});
  const Ref<Model> body = building.Create<Model>(model);
  body->object->SetLocalScale(houseScale);
  return body;
}

const HousingScriptable& TownMap::Tuning(int plotId) {
  return ScriptableObjectProvider::Get<HousingScriptableList>("all_house_list_data")
      .housingScriptables.at(size_t(plotId));
}

Vec3 TownMap::From(const Place& place, Vec3 offset) {
  return Pose::From(place.position, {0, place.turn, 0}, {1, 1, 1}).Point(offset);
}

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

  // On in the direction in which the truck came, until it has to turn off for the dump yard or the hub.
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
