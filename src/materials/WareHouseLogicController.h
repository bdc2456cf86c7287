#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Record.h"
#include "names/WareHouseTruckTypeEnum.h"

class GoodsStacks;

// Units of each building material.
struct WareHouseOrderInfo {
  int bricks = 0, woods = 0, glass = 0;
  FIELDS(bricks, woods, glass)
};

// The materials warehouse keeps what is recycled for the new town: from the third chapter on the recycling plant's
// forklift brings it bricks, wood and glass.
class WareHouseLogicController : public SingletonBaseController<WareHouseLogicController>, public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;

  struct WareHouseDataToSave {
    WareHouseOrderInfo warehouseStorageCount;
    FIELDS(warehouseStorageCount)
  };
  const WareHouseOrderInfo& Storage() const { return data.warehouseStorageCount; }
  // The forklift has brought one of these.
  void SetRecycleWarehouseStorageData(WareHouseTruckTypeEnum material);

 private:
  void ShowStorage();

  WareHouseDataToSave data;
  Ref<GoodsStacks> stacks;
};
