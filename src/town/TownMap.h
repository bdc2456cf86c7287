#pragma once

#include "core/Singleton.h"
#include "economy/HousingData.h"
#include "engine/Model.h"
#include "town/RoadMap.h"

// Where everything of the old town stands.
class TownMap : public Singleton<TownMap> {
 public:
  // The name of its files in content/towns.
  static constexpr const char* town = "marrowby";
  TownMap();

  struct Place {
    Vec3 position;
    // Degrees about y: the front looks this way.
    float turn = 0;
  };
  static constexpr int plotCount = 31;
  const Place& Plot(int id) const { return plots.at(size_t(id)); }
  const Place& Site(const std::string& name) const;
  // Puts a building on its site; the model hangs below it.
  Ref<Model> PutUp(Object& building, const std::string& site, const std::string& model) const;
  const std::map<std::string, Place>& Sites() const { return sites; }
  // What designers set for the building on a plot.
  static const HousingScriptable& Tuning(int plotId);
  // So far from a place: to its right, up and before its front.
  static Vec3 From(const Place& place, Vec3 offset);

  const RoadMap roads;

  // The models are made at their own scale; here is how large they stand.
  static constexpr float houseScale = 1.9f, truckScale = 1.6f, personScale = 1.7f;

 private:
  std::vector<Place> plots;
  std::map<std::string, Place> sites;
};

// The ways of everything that collects trash at one plot, in the order in which a truck drives them: from the depot to
// the pick-up point, onward to the next crossing, to the dump yard's gate, to where it unloads, home; or from the
// crossing to the trash hub, and home from there.
struct TrashPilePathData {
  enum Leg { ToPickUp, Onward, ToGate, ToUnload, Home, ToHub, HubHome, Count };
  std::vector<Spline> listOfPath;
  // The first leg of the truck that waits before the depot.
  Spline fromWaiting;
  bool inUse = false;
};

// Finds the ways of a plot once and keeps them.
class OldTownSplineProvider {
 public:
  const TrashPilePathData& GetPathData(int plotId);
  // From the depot's door to where one truck waits for work.
  const Spline& waitingPath();

 private:
  std::map<int, TrashPilePathData> paths;
  Spline waiting;
};
