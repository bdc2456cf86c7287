#include "materials/Forklift.h"

#include "materials/GoodsStacks.h"
#include "town/TownMap.h"

void Forklift::OnCreate() {
  const TownMap::Ground& ground = TownMap::Instance()->Site(site);
  home = ground.places.at("forklift")[0];
  front = TownMap::From(ground, {0, 0, 1}) - ground.position;
  aside = TownMap::From(ground, {1, 0, 0}) - ground.position;
  object->SetLocalScale(TownMap::truckScale);
  body = Add<Model>("forklift");
  ShowLoad(WareHouseTruckTypeEnum::None);
  follower = Add<Follower>();
  SetPosition(home);
  object->LookAlong(front);
}

Routine Forklift::Drive(std::vector<Vec3> points, bool isBackwards) {
  follower->goesBackwards = isBackwards;
  follower->speed = Pace();
  points.insert(points.begin(), Position());
  co_await follower->Run(Spline(points, 4));
}

void Forklift::ShowLoad(WareHouseTruckTypeEnum goods) {
  const bool isLoaded = goods != WareHouseTruckTypeEnum::None;
  body->Part("load").SetShown(isLoaded);
  if (isLoaded) GoodsStacks::ShowLoad(body, goods);
}
