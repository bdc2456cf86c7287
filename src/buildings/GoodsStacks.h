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

  // Shows this kind of goods on a vehicle and hides all others: the parts of its load are called "brick" and so on,
  // with the prefix before that.
  static void ShowLoad(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, const std::string& prefix = "");
  // Shows this kind of goods on a vehicle: raw, or as the works have built them.
  static void ShowRawOrBuilt(const Ref<Model>& vehicle, WareHouseTruckTypeEnum goods, bool isBuilt);

 private:
  const std::string site, state;
  std::vector<Ref<ConversionFac_WaitArea>> areas;
};
