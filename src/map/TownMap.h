#pragma once

#include "core/Singleton.h"
#include "engine/GroundBox.h"
#include "engine/Model.h"
#include "map/RoadMap.h"

// Where everything stands in all four chapters, and where one waits, loads, moors and walks: content/towns says how to
// find or add a place.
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
  const Place& Plot(int id) const { return plots.at(size_t(id)); }

  // The ground of a building or a monument. The place is that of the building itself.
  struct Ground : Place {
    // The first chapter, 1 to 4, in which the site is used.
    int chapter = 1;
    GroundBox area;
    bool hasBuilding = false;
    // In the middle of the street, where its yard begins.
    Vec3 gate;
    // What the camera looks at while its panel is open, and half the height of that picture.
    Vec3 view;
    float viewSize = 54;
    // Where trucks tip, goods lie, boats moor: by name, each one place or several.
    std::map<std::string, std::vector<Vec3>> places;
  };
  const Ground& Site(const std::string& name) const;
  // Throws when the site has no such place or not so many.
  Vec3 PlaceAt(const std::string& site, const std::string& place, int number = 0) const;
  // The same for a vehicle that drives there.
  RoadMap::Stop StopAt(const std::string& site, const std::string& place, int number = 0) const {
    return roads.NearestLaneStop(PlaceAt(site, place, number));
  }
  // What isn't a street: the ways of walkers, boats, aircraft and forklifts, and quays.
  const std::vector<Vec3>& Way(const std::string& name) const;
  // Puts a building on its site; the model hangs below it. Scripts tap it by the site's name: "Toll booth".
  Ref<Model> PutUp(Object& building, const std::string& site, const std::string& model) const;
  const std::map<std::string, Ground>& Sites() const { return sites; }

  // A part of the town with a face of its own, which wakes up with its chapter.
  struct Quarter {
    std::string name;
    int chapter = 1;
    std::vector<Vec3> outline;
    bool Contains(Vec3 point) const;
    Vec3 Middle() const;
  };
  std::vector<Quarter> quarters;
  // Where trash lies about for cleaners or aircraft.
  struct Litter {
    int chapter = 1;
    std::string by;
    GroundBox area;
  };
  std::vector<Litter> litter;
  // Where moonstones fall, by chapter, and where trash floats on the river.
  std::map<int, std::vector<Vec3>> moonstones;
  std::vector<Vec3> floatingTrash;

  // The point that lies so far to the right of a place, above it and before its front.
  static Vec3 From(const Place& place, Vec3 offset);

  const RoadMap roads;

  // The models are made at their own scale; here is how large they stand.
  static constexpr float houseScale = 1.9f, truckScale = 1.6f, personScale = 1.7f;

 private:
  std::vector<Place> plots;
  std::map<std::string, Ground> sites;
  std::map<std::string, std::vector<Vec3>> ways;
};
