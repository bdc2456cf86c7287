#include "plants/PowerPlantData.h"

#include "core/MissionEventHandler.h"
#include "economy/Prices.h"
#include "save/ScopeExtensions.h"

double BasePowerPlantData::DefaultPower(int chapter) const {
  const double all[] = {defaultPower_p1, defaultPower_p2, defaultPower_p3, defaultPower_p4};
  return all[std::clamp(chapter, 0, 3)];
}

void BasePowerPlantData::Check() const {
  CheckPrice(gemCostForExpand);
  if (std::min({defaultPower_p1, defaultPower_p2, defaultPower_p3, defaultPower_p4, valueIncrementOnEachExpand,
                increasePowerInExpandUsingRV}) < 0)
    throw WrongValue("power can't be below 0");
  if (baseExpand.baseCapacity <= 0) throw WrongValue("baseExpand: without a plant every house would be dark");
}

// Bases count in whole megawatts and dollars.
static IdleCurrency Whole(const IdleCurrency& amount) { return std::trunc(amount.RealValue()); }

void CurrentPowerPlantData::InitializeData(const BasePowerPlantData& tuning, int chapter) {
  static const UpgradeLine::Building building{PowerPlantExtension::ScopeName, GameCurrencyChangeId::PowerPlant,
                                              "Power Plant", "PowerPlantUpgradePanel"};
  byAdvert = tuning.increasePowerInExpandUsingRV;
  expandStep = tuning.valueIncrementOnEachExpand;
  BaseCapacity byLevel = tuning.basePowerProduction, byExpansion = tuning.baseExpand;
  byLevel.baseCapacity = std::trunc(tuning.DefaultPower(chapter));
  byExpansion.baseCapacity = Whole(tuning.baseExpand.baseCapacity);
  BaseEarning perMegawatt = tuning.baseEarning;
  perMegawatt.baseEarniong = Whole(perMegawatt.baseEarniong);
  production.SetUp(building, {.value = byLevel,
                              .price = tuning.baseUpgradeCost_PowerProduction,
                              .cap = tuning.maxLevel_PowerProduction,
                              .milestones = tuning.milestones_PowerProduction,
                              .pattern = "0.0",
                              .id = "power_plant_production_data_provider",
                              .propertyTitle = "Power Production",
                              .report = [this](int) { ReportProduction(); }});
  earning.SetUp(building, {.value = perMegawatt,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.maxLevel_Earning,
                           .milestones = tuning.milestones_Earning,
                           .id = "power_plant_earning_data_provider",
                           .propertyTitle = "Earnings",
                           .missions = TypeOfLevelUp::LevelUp_PowerPlant_Earning});
  expand.SetUp(
      building,
      {.value = [=, this](int level) { return byExpansion(currentLvl_Expand) + expandStep * level + olderExpansions; },
       .price = [gems = tuning.gemCostForExpand](int) { return gems; },
       .cap = tuning.maxLevel_Expand,
       .pattern = "0.0",
       .currency = Currency::Gems,
       .id = "power_plant_expand_data_provider",
       .propertyTitle = "Expand",
       .report = [this](int) { ReportProduction(); }});
}

void CurrentPowerPlantData::VisitFields(FieldVisitor& visitor) {
  float productionUsingExpand = float(expandStep * expand.Level() + olderExpansions);
  visitor("currentLvl_PowerProduction", production);
  visitor("currentLvl_Earning", earning);
  visitor("currentLvl_Expand", currentLvl_Expand);
  visitor("currentLvl_ExpandV2", expand);
  visitor("productionUsingRV", productionUsingRV);
  visitor("productionUsingExpand", productionUsingExpand);
  visitor("productionFromRewards", productionFromRewards);
  visitor("total_Rv_Seen_ForExpand", total_Rv_Seen_ForExpand);
  visitor("totalPowerProdBySubscription", totalPowerProdBySubscription);
  const bool isKnown = expand.Level() > 0 && productionUsingExpand > 0;
  olderExpansions = isKnown ? double(productionUsingExpand) - expandStep * expand.Level() : 0;
  UpdateExtra();
}

void CurrentPowerPlantData::ReportProduction() const {
  MissionEventHandler::Instance()->TriggerOnReachedLevelUpgrade(TypeOfLevelUp::LevelUp_PowerPlant_TotalProduction,
                                                                GetFinalProductionOfManager(), TruckModel::None);
}

void CurrentPowerPlantData::OnProductionIncreaseInExpandByRV() {
  ++total_Rv_Seen_ForExpand;
  productionUsingRV += float(byAdvert);
  UpdateExtra();
  expand.OnUpgraded({expand.Level(), {GameUpgradeCostSource::RV_AD, 1}, true});
  ReportProduction();
}

void CurrentPowerPlantData::AddExtraCapacityFromReward(float megawatts) {
  productionFromRewards += megawatts;
  UpdateExtra();
}

void CurrentPowerPlantData::AddSubscription(float megawatts) {
  totalPowerProdBySubscription = std::max(0.0f, totalPowerProdBySubscription + megawatts);
}
