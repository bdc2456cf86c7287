#pragma once

#include "buildings/WaitArea.h"
#include "names/WareHouseTruckTypeEnum.h"

class Model;

// Bricks, wood, glass, steel and cement that lie in a yard, a stack of each for which there is a place.
class GoodsStacks : public Component {
 public:
  // The site's "goods" on the town's map say where the stacks lie. The state is the first part of the models' names:
  // "goods_" for raw material, "built_" for what the works have made of it.
  explicit GoodsStacks(std::string site, std::string state = "goods_")
      : site(std::move(site)), state(std::move(state)) {}
  void OnCreate() override;
  void Show(const std::vector<int>& stock);

  // A vehicle carries one kind at a time: of the parts of its load, "brick" or "built_brick", only that one is shown.
  static void ShowLoad(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, const std::string& prefix = "");
  // The same for a vehicle that carries raw material or what was made of it.
  static void ShowRawOrBuilt(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, bool isBuilt);

 private:
  const std::string site, state;
  std::vector<Ref<ConversionFac_WaitArea>> areas;
};
