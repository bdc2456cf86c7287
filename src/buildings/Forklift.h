#pragma once

#include "engine/Follower.h"
#include "engine/Model.h"
#include "names/WareHouseTruckTypeEnum.h"

// A forklift that is parked at a site and looks to its front. A derived class says what the forklift carries, and from
// where to where:
//   co_await Drive({a, b});  ShowLoad(goods);  co_await Drive({a}, true);
class Forklift : public Component {
 public:
  explicit Forklift(std::string site, int number = 0) : site(std::move(site)), number(number) {}
  void OnCreate() override;

 protected:
  // Drives through these points, from where the forklift stands.
  Routine Drive(std::vector<Vec3> points, bool isBackwards = false);
  virtual float Pace() const { return 9; }
  // WareHouseTruckTypeEnum::None empties the fork.
  void ShowLoad(WareHouseTruckTypeEnum goods, bool isBuilt = false);

  const std::string site;
  // The number of this forklift's parking place at the site.
  const int number;
  // Where the forklift is parked, and the directions to the front and to the side of the building.
  Vec3 home, front, aside;

 private:
  Ref<Model> body;
  Ref<Follower> follower;
};
