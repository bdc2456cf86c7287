#include "materials/GoodsStacks.h"

#include "town/TownMap.h"

static constexpr std::array<const char*, GoodsStacks::kinds> names{"brick", "wood", "glass"};

void GoodsStacks::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  for (size_t i = 0; i < kinds; ++i) {
    areas[i] = Create<ConversionFac_WaitArea>(state + names[i], 2, 4, 3.2f, 4);
    areas[i]->SetPosition(map->PlaceAt(site, "goods", int(i)));
    areas[i]->object->SetLocalTurn({0, map->Site(site).turn, 0});
  }
}

void GoodsStacks::Show(const std::array<int, kinds>& stock) {
  for (size_t i = 0; i < kinds; ++i) areas[i]->Show(stock[i]);
}

void GoodsStacks::ShowLoad(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, const std::string& prefix) {
  for (size_t i = 0; i < kinds; ++i) vehicle->Part(prefix + names[i]).SetShown(i == size_t(goods));
}

void GoodsStacks::ShowRawOrBuilt(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, bool isBuilt) {
  ShowLoad(vehicle, isBuilt ? WareHouseTruckTypeEnum::None : goods);
  ShowLoad(vehicle, isBuilt ? goods : WareHouseTruckTypeEnum::None, "built_");
}
