#include "water/WaterMunicipalityData.h"

#include "core/MissionEventHandler.h"
#include "save/ScopeExtensions.h"

int BaseWaterMunicipalityData::GetTrashReAppearTime(int chapter) const {
  return std::array{p1_trashReAppearTime, p2_trashReAppearTime, p3_trashReAppearTime,
                    p4_trashReAppearTime}[size_t(std::clamp(chapter, 0, 3))];
}

int BaseWaterMunicipalityData::GetMaxLimit_HydroCleanerHire(int chapter) const {
  return std::array{MAX_HIRE_HYDRO_P1, MAX_HIRE_HYDRO_P2, MAX_HIRE_HYDRO_P3,
                    MAX_HIRE_HYDRO_P4}[size_t(std::clamp(chapter, 0, 3))];
}

void BaseWaterMunicipalityData::Check() const {
  if (baseSpeed_HydroCleaner.baseSpeed <= 0) throw WrongValue("baseSpeed_HydroCleaner: boats would never come home");
  if (std::min({p1_trashReAppearTime, p2_trashReAppearTime, p3_trashReAppearTime, p4_trashReAppearTime}) <= 0)
    throw WrongValue("trash can't come back before it is gone");
}

void CurrentWaterMunicipalityData::InitializeData(const BaseWaterMunicipalityData& tuning, int chapter) {
  static const UpgradeLine::Building building{WaterMunicipalityExtension::ScopeName,
                                              GameCurrencyChangeId::P2_WaterMunicipality, "Water Municipality",
                                              "WaterMunicipalityView"};
  gemPrices = {tuning.gemCost_Hire_HydroCleaner};
  const auto hirePrice = [this, price = tuning.baseHireUpgradeCost](int level) {
    const int paid = level - currentLvl_HydroCleanerHire_With_Gem;
    return paid <= 0 ? IdleCurrency(0) : price(paid - 1);
  };
  hire.SetUp(
      building,
      {.value = [](int level) { return level; },
       .price = hirePrice,
       .cap = tuning.GetMaxLimit_HydroCleanerHire(chapter),
       .pattern = "0",
       .currency = Currency::BizCash,
       .id = "water_municipality_hire_data",
       .propertyTitle = "Hydro Cleaner",
       .report = [](int level) { MissionEventHandler::Instance()->TriggerWaterMunicipalityHireHydroCleaners(level); },
       .spendingEvent = "Biz_Hydro_Cleaner_hire"});
  speed.SetUp(building, {.value = tuning.baseSpeed_HydroCleaner.Speed(),
                         .price = tuning.baseUpgradeCost_HydroCleaner_Speed,
                         .cap = tuning.maxLevel_HydroCleanerSpeed,
                         .milestones = tuning.milestones_HydroCleanerSpeed,
                         .pattern = "0.00",
                         .id = "water_municipality_speed_data",
                         .propertyTitle = "Hydro Cleaner Speed",
                         .missions = TypeOfLevelUp::LevelUp_WaterMunicipality_HydroCleanerSpeed});
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.maxLevel_Earning,
                           .milestones = tuning.milestones_Earning,
                           .id = "water_municipality_earning_data",
                           .propertyTitle = "Hydro Cleaner Earnings",
                           .missions = TypeOfLevelUp::LevelUp_WaterMunicipality_HydroCleanerEarning});
}

void CurrentWaterMunicipalityData::AfterReading() { loadsOnTheWay = std::clamp(loadsOnTheWay, 0, hire.Level()); }

int CurrentWaterMunicipalityData::GetCurrentGemForHire_HydroCleaner() const {
  return int(gemPrices(currentLvl_HydroCleanerHire_With_Gem).RealValue());
}

void CurrentWaterMunicipalityData::Increase_OnHireHydro_With_Gem() {
  ++currentLvl_HydroCleanerHire_With_Gem;
  hire.SetLevel(hire.Level());
}

const WaterTrashRewardDataToSave* CurrentWaterMunicipalityData::Find(const std::string& rewardId) const {
  const auto found =
      std::ranges::find(listOfWaterTrashRewardDataToSave, rewardId, &WaterTrashRewardDataToSave::rewardId);
  return found == listOfWaterTrashRewardDataToSave.end() ? nullptr : &*found;
}

WaterTrashRewardDataToSave& CurrentWaterMunicipalityData::Reward(const std::string& id) {
  if (!Find(id)) listOfWaterTrashRewardDataToSave.push_back({.rewardId = id});
  return *std::ranges::find(listOfWaterTrashRewardDataToSave, id, &WaterTrashRewardDataToSave::rewardId);
}

bool CurrentWaterMunicipalityData::IsAnyRewardLeftToCollect() const {
  return std::any_of(listOfWaterTrashRewardDataToSave.begin(), listOfWaterTrashRewardDataToSave.end(),
                     [](const WaterTrashRewardDataToSave& one) { return one.isCompleted && !one.isCollected; });
}
