#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "plants/PowerPlantData.h"
#include "save/StoredValue.h"

// What the power plant produces, and whether that is enough for the town.
class Data_PowerPlant : public SingletonBaseController<Data_PowerPlant>, public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  CurrentPowerPlantData currentPowerPlantData;
  StoredFlag PowerPlant_unlock{"power_plant", "PP_PowerPlant_unlock"};

  // Megawatts. A plant that isn't open yet gives nothing, but the town has some without it.
  float totalProdutionWithExpand() const {
    return PowerPlant_unlock ? currentPowerPlantData.GetFinalProductionOfManager()
                             : currentPowerPlantData.GetFinalProductionInExpand();
  }
  float allHouseRequire() const;
  IdleCurrency earning_1min() const;

  // After any change of what is needed or produced: tells the player whether it's enough.
  void UpdateTotalProdutionWithExpand();
  // After a change of what is produced.
  void OnProductionChanged();
  void OnProductionIncreaseInExpandByRV();
  void AddExtraCapacityFromReward(float megawatts);
  void UpdateSubscriptionPowerReward(float megawatts, bool deductFromTotal);

  // Endless power, bought for good. It counts as soon as the player has learnt what power is.
  StoredValue<bool> isPowerFULL_IAP_Purchased{"power_plant", "isPowerFULL_IAP_Purchased"};
  bool IsPowerFULL_IAP_Purchased() const;
  void SetPowerPlantPurchased_Permanently() { isPowerFULL_IAP_Purchased = true; }
  // To be called when isPowerFULL_IAP_Purchased was set.
  void DoOnPowerFULL_IAP_Purchased();

 private:
  void OnHouseRaised(const std::string& house, int level);
  float prestigeEarningMultiplier = 1;
};
