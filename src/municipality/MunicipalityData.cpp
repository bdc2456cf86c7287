#include "municipality/MunicipalityData.h"

#include "missions/MissionEventHandler.h"
#include "save/ScopeExtensions.h"

namespace {
using P = DataProviderEnum;
struct Names {
  const char *title, *speedTitle;
  P hire, earning, speed;
  void (MissionEventHandler::*reportHire)(int);
};
}  // namespace

static const Names& NamesOf(MunicipalityType kind) {
  static const Names names[] = {
      {"Cleaner", "Walking speed", P::municipality_cleaner_hire_data, P::municipality_cleaner_earning_data,
       P::municipality_cleaner_walking_speed_data, &MissionEventHandler::TriggerOnHireCleaners},
      {"Rivazide the Drone", "Flying Speed", P::municipality_drone_hire_data, P::municipality_drone_earning_data,
       P::municipality_drone_flying_speed_data, &MissionEventHandler::TriggerOnHireMuniciplaityDrone},
      {"Waste chopper", "Flying Speed", P::municipality_heli_hire_data, P::municipality_heli_earning_data,
       P::municipality_heli_flying_speed_data, &MissionEventHandler::TriggerHireMuniciPalityHeli}};
  return names[size_t(kind) - 1];
}

void MunicipalityCurrentData::SetUp(MunicipalityType kind, const WorkerTuning& next, int cap) {
  tuning = next;
  const Names& names = NamesOf(kind);
  const UpgradeLine::Building building{MunicipalityExtension::ScopeName, GameCurrencyChangeId::Municipality,
                                       names.title, "MunicipalityUpgradePanel"};
  const bool isHuman = kind == MunicipalityType::Human;
  hire.SetUp(building,
             {.value = [](int level) { return IdleCurrency(level); },
              .price = [this](int owned) -> IdleCurrency {
                const int paid = owned - tuning.freeHires;
                if (paid < 0) return 0;
                return tuning.purchaseData.dronePurchaseAmountLists.empty() ? tuning.hire_UpgradeCost(paid)
                                                                            : tuning.purchaseData(paid);
              },
              .cap = cap,
              .pattern = "0",
              .currencyAt = [this](int owned) { return tuning.purchaseData.At(owned - tuning.freeHires).currency; },
              .id = cap > 0 ? names.hire : P::None,
              .propertyTitle = "Quantity",
              .report = [&names](int) { (MissionEventHandler::Instance().Get()->*names.reportHire)(1); }});
  speed.SetUp(building, {.value = tuning.baseSpeed,
                         .price = tuning.speed_UpgradeCost,
                         .cap = tuning.maxLvl_Speed,
                         .milestones = {10, 25, 50},
                         .pattern = "0.00",
                         .id = cap > 0 ? names.speed : P::None,
                         .propertyTitle = names.speedTitle,
                         .missions = isHuman ? TypeOfLevelUp::LevelUp_Municipality : TypeOfLevelUp::None});
  earning.SetUp(building,
                {.value = tuning.baseEarning,
                 .price = tuning.earning_UpgradeCost,
                 .cap = tuning.maxLvl_Earning,
                 .milestones = {10, 25, 50, 75, 100},
                 .id = cap > 0 ? names.earning : P::None,
                 .propertyTitle = "Earnings",
                 .missions = isHuman ? TypeOfLevelUp::LevelUp_Municipality_Cleaner_Earning : TypeOfLevelUp::None});
}

void MunicipalityRecord::VisitFields(FieldVisitor& visitor) {
  visitor("currentLevel", human.speed);
  visitor("currentLevel_Earning", human.earning);
  visitor("humanCount", human.hire);
  visitor("humanCountRV", human.hireUsingRV);
  visitor("droneCount", drone.hire);
  visitor("currentLevel_drone_Speed", drone.speed);
  visitor("currentLevel_drone_Earning", drone.earning);
  visitor("droneHireCountUsingRV", drone.hireUsingRV);
  visitor("helicopterCount", heli.hire);
  visitor("currentLevel_heli_speed", heli.speed);
  visitor("currentLevel_heli_Earning", heli.earning);
  visitor("heliHireCountUsingRV", heli.hireUsingRV);
  visitor("isMunicipalityUnlock", isMunicipalityUnlock);
}
