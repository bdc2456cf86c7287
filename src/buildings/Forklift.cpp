#include "buildings/Forklift.h"

#include "buildings/GoodsStacks.h"
#include "map/TownMap.h"

void Forklift::OnCreate() {
  const TownMap::Ground& ground = TownMap::Instance()->Site(site);
  home = TownMap::Instance()->PlaceAt(site, "forklift", number);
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

void Forklift::ShowLoad(WareHouseTruckTypeEnum goods, bool isBuilt) {
  const bool isLoaded = goods != WareHouseTruckTypeEnum::None;
  body->Part("load").SetShown(isLoaded);
  if (isLoaded) GoodsStacks::ShowRawOrBuilt(body, goods, isBuilt);
}
