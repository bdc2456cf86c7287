#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "hubs/OrderHub.h"
#include "save/StoredRecord.h"
#include "tutorials/StepTutorial.h"

struct FTUE_FarmerMarket_Data {
  // Whether the market is open, how many steps of its tutorial are done, and how many crops came to the warehouse
  // before.
  bool is_FTUEDone = false;
  int current_Tutorial = 0, wareHouseStorageCountForFTUE = 0;
  FIELDS(is_FTUEDone, current_Tutorial, wareHouseStorageCountForFTUE)
};

// Clients order crops at the farmers' market. The mayor gets it once the first ones lie in the warehouse.
class FarmerMarketLogicController : public SingletonBaseController<FarmerMarketLogicController, LockedBuilding>,
                                    public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  Ref<OrderHub> orders;
  void OpenOrders();
  bool IsUnlocked() const override { return fTUE_FarmerMarket_Data->is_FTUEDone; }
  // Nothing can be raised here.
  std::vector<UpgradeLine*> Lines() override { return {}; }

 protected:
  void OnUnlocked() override { fTUE_FarmerMarket_Data->is_FTUEDone = true; }
  void OpenPanel() override { OpenOrders(); }

 private:
  void OpenForOrders(bool isFirstOrder);
  // Somebody who goes from stall to stall.
  Routine Shop(int look, float line);
  void CheckWareHouseStorageForFTUE();
  void OfferAfterFirstCrops();

  StoredRecord<FTUE_FarmerMarket_Data> fTUE_FarmerMarket_Data{this, "farmer_market", "IS_FARMER_MARKET_FTUE_DONE"};
  StepTutorial fTUE_FarmerMarket{"farmers_market", [this] { return fTUE_FarmerMarket_Data->current_Tutorial >= 3; },
                                 [this] { fTUE_FarmerMarket_Data->current_Tutorial = 3; }};
};
