#pragma once

#include "names/WareHouseTruckTypeEnum.h"
#include "town/WaitArea.h"

class Model;

// Bricks, wood and glass that lie in a yard, a stack of each.
class GoodsStacks : public Component {
 public:
  static constexpr size_t kinds = 3;
  // Where they lie is told by the map of the town: the site's "goods". What the works have made of them is "built_".
  explicit GoodsStacks(std::string site, std::string state = "goods_")
      : site(std::move(site)), state(std::move(state)) {}
  void OnCreate() override;
  void Show(const std::array<int, kinds>& stock);

  // A vehicle carries one kind at a time: of the parts of its load, "brick" or "built_brick", only that one is shown.
  static void ShowLoad(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, const std::string& prefix = "");
  // For a vehicle that has both.
  static void ShowRawOrBuilt(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, bool isBuilt);

 private:
  const std::string site, state;
  std::array<Ref<ConversionFac_WaitArea>, kinds> areas;
};
