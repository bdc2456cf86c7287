#pragma once

#include "buildings/WaitArea.h"
#include "names/WareHouseTruckTypeEnum.h"

class Model;

// Bricks, wood, glass, steel and cement that lie in a yard, a stack of each for which there is a place.
class GoodsStacks : public Component {
 public:
  // Where they lie is told by the map of the town: the site's "goods". What the works have made of them is "built_".
  explicit GoodsStacks(std::string site, std::string state = "goods_")
      : site(std::move(site)), state(std::move(state)) {}
  void OnCreate() override;
  void Show(const std::vector<int>& stock);

  // A vehicle carries one kind at a time: of the parts of its load, "brick" or "built_brick", only that one is shown.
  static void ShowLoad(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, const std::string& prefix = "");
  // For a vehicle that has both.
  static void ShowRawOrBuilt(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, bool isBuilt);

 private:
  const std::string site, state;
  std::vector<Ref<ConversionFac_WaitArea>> areas;
};
