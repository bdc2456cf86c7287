#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "hubs/OrderHub.h"
#include "save/StoredRecord.h"
#include "traffic/Fleet.h"
#include "tutorials/StepTutorial.h"

class ConversionFac_WaitArea;
class StockPin;

// The hub's tractor. It fetches the bags that the order still needs from the composter, as far as some lie there.
class FarmTruck : public FleetTruck {
 public:
  FarmTruck() : FleetTruck("tractor") { truckSpeed = 11; }
  void OnCreate() override;

 protected:
  Routine Load() override;
  Routine Unload() override;
  // The tractor also shows at home, where most trucks are hidden.
  void SetOut(bool isOut) override;
};

struct FarmFTUE_Data {
  bool is_FarmHUBUnlock = false, is_FTUEDone = false;
  int current_Tutorial = 0;
  FIELDS(is_FarmHUBUnlock, is_FTUEDone, current_Tutorial)
};

// The bags that the hub holds.
struct ComposterDataToSave {
  // Bags in the hub's store, on the way to a patch, and on the tractor. After a restart those on the way are in the
  // store, and those on the tractor at the composter, so that they still count for the client.
  int storageBagsCount = 0, bagsOnTheWay = 0, bagsOnTractor = 0;
  void VisitFields(FieldVisitor& visitor) {
    // Some saves have this number in the form of an amount of money.
    IdleCurrency stored = storageBagsCount;
    visitor("storageBagsCount", stored);
    storageBagsCount = int(std::min<IdleCurrency>(stored, 1000).RealValue());
    visitor("bagsOnTheWay", bagsOnTheWay);
    visitor("bagsOnTractor", bagsOnTractor);
  }
};

// Clients order bags of soil at the farm hub. Each bag that arrives counts for them and then goes on to the fields.
class FarmHubLogicController : public SingletonBaseController<FarmHubLogicController, LockedBuilding>,
                               public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  Ref<OrderHub> orders;
  void OpenOrders();
  bool IsUnlocked() const override { return farmHUB_FTUE_Data.Get().is_FarmHUBUnlock; }
  // Nothing can be raised here.
  std::vector<UpgradeLine*> Lines() override { return {}; }
  void RefreshSigns() override;

  // --- For the tractor
  void OnBagLoaded() { ++dataToSave->bagsOnTractor; }
  void AddBagInFertilizerStorage();

  // --- For the fields: a patch needs so many bags.
  static constexpr int bagsForAPatch = 2;
  bool IsFertilizeAvailable() const { return dataToSave->storageBagsCount >= bagsForAPatch; }
  void RemoveBagFromFertilizerStorage();
  void OnPatchSown() { dataToSave->bagsOnTheWay -= bagsForAPatch; }

 protected:
  void OnUnlocked() override;
  void OpenPanel() override { OpenOrders(); }

 private:
  void OpenForOrders(bool isFirstOrder);
  void ShowBags();

  SerializeObjectJsonPropertyWithScop<FarmFTUE_Data> farmHUB_FTUE_Data{"farm_hub", "isFarmHUB_FTUEDone"};
  StoredRecord<ComposterDataToSave> dataToSave{this, "farm_hub", "FARM_HUB_DATA"};
  StepTutorial fTUE_farmHUb{"farm_hub", [this] { return farmHUB_FTUE_Data.Get().is_FTUEDone; },
                            [this] {
                              farmHUB_FTUE_Data = {true, true, 3};
                            }};
  // A hand points to clients who have waited for a minute, until the player has come to them three times.
  WorldSign handOnHub{"hand", 8, 120};
  IntPropertyWithScop TapCountOnFarmHUB_Hand{"farm_hub", "TapCountOnFarmHUB_Hand"};
  double clientsWaitSince = Time::Now(Clock::Game);
  Ref<Fleet> fleet;
  Ref<ConversionFac_WaitArea> farmHubFertilizerStorage;
  Ref<StockPin> fertilizeStoreCount;
};
