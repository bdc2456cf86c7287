#pragma once

#include "engine/Follower.h"
#include "engine/Model.h"
#include "names/WareHouseTruckTypeEnum.h"

// A forklift with its place at one of the sites, where it looks to the front. Its kind says what it carries from where
// to where:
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
  // Which of the site's places for forklifts is this one's.
  const int number;
  // Where it is parked, and what lies before and beside the building.
  Vec3 home, front, aside;

 private:
  Ref<Model> body;
  Ref<Follower> follower;
};
