#include "buildings/GoodsStacks.h"

#include "map/TownMap.h"

static constexpr const char* names[] = {"brick", "wood", "glass", "steel", "cement"};
static_assert(std::size(names) + 1 == EnumCount(WareHouseTruckTypeEnum()));

void GoodsStacks::OnCreate() {
  const TownMap::Ground& ground = TownMap::Instance()->Site(site);
  for (const Vec3 place : ground.places.at("goods")) {
    areas.push_back(Create<ConversionFac_WaitArea>(state + names[areas.size()], 2, 4, 3.2f, 4));
    areas.back()->SetPosition(place);
    areas.back()->object->SetLocalTurn({0, ground.turn, 0});
  }
}

void GoodsStacks::Show(const std::vector<int>& stock) {
  for (size_t i = 0; i < stock.size(); ++i) areas.at(i)->Show(stock[i]);
}

void GoodsStacks::ShowLoad(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, const std::string& prefix) {
  for (size_t i = 0; i < std::size(names); ++i) {
    const std::string part = prefix + names[i];
    if (!vehicle->Places(part).empty()) vehicle->Part(part).SetShown(i == size_t(goods));
  }
}

void GoodsStacks::ShowRawOrBuilt(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, bool isBuilt) {
  ShowLoad(vehicle, isBuilt ? WareHouseTruckTypeEnum::None : goods);
  ShowLoad(vehicle, isBuilt ? goods : WareHouseTruckTypeEnum::None, "built_");
}
