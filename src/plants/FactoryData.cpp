#include "plants/FactoryData.h"

#include "core/GameChapter.h"
#include "core/MissionEventHandler.h"
#include "economy/Prices.h"
#include "save/ScopeExtensions.h"
#include "save/StoredValue.h"

void BaseIncineratorFactoryData::Check() const {
  CheckPrices(composterExpandPriceData);
  CheckPrice(gemCostForTruckCapacityUpgrade);
  if (maxLevel_truckCapacity > 0 && baseTruckCapacity.baseCapacity <= 0)
    throw WrongValue("baseTruckCapacity must begin above 0");
  if (maxLevelSpeed > 0 && baseSpeed.baseSpeed <= 0) throw WrongValue("baseSpeed must begin above 0");
  const double most = baseProcessingTime.processingTimeDecuctor * maxLevel_ProcessingTime;
  if (baseProcessingTime.baseProcessingTime > most) return;
  throw WrongValue(fmt::format("baseProcessingTime: nothing is left of {} seconds at level {}",
                               baseProcessingTime.baseProcessingTime, maxLevel_ProcessingTime));
}

// What a plant and its lines are called in saves, missions and reports. A line without a key doesn't exist there.
struct CurrentIncineratorData::Names {
  UpgradeLine::Building building;
  struct Line {
    std::string key;
    std::string id{};
    TypeOfLevelUp missions = TypeOfLevelUp::None;
    std::string extraKey{};
  } processing, earning, truckCapacity{}, truckSpeed{}, hire{};
  double mostCapacity = 1e9;
  // Missions may follow the capacity itself instead of its level.
  TypeOfLevelUp totalCapacity = TypeOfLevelUp::None;
  std::string gemCapacityKey{};
  // How reports call the page of its trucks, if they have one, and two of its lines.
  std::string truckPage{}, processingTitle = "Processing Speed", capacityTitle = "Truck capacity";
};
using LevelUp = TypeOfLevelUp;

const CurrentIncineratorData::Names CurrentIncineratorData::Incinerator{
    {IncineratorExtension::ScopeName, GameCurrencyChangeId::Incinerator, "Incinerator", "IncineratorUpgradePanel"},
    {"IncineratorCurrentLevel_ProcessingSpeed", "incinerator_processingspeed_data", LevelUp::LevelUp_Incinerator},
    {"IncineratorCurrentLevel_Earning", "incinerator_earning_data", LevelUp::LevelUp_Incinerator_Earning},
    {"IncineratorCurrentLevel_Capacity", "incinerator_truckcapacity_data", LevelUp::LevelUp_Incinerator_TruckCapacity},
    {"IncineratorCurrent_TruckSpeed", "incinerator_truckspeed_data", LevelUp::LevelUp_Incinerator_TruckSpeed},
    {"incinerator_PermanantHire", "incinerator_hiretruck_data"}};

const CurrentIncineratorData::Names CurrentIncineratorData::Separation{
    {SeparationExtension::ScopeName, GameCurrencyChangeId::P2_Separation, "Optimize", "SeparationUpgradePanel"},
    {"separationProcessing_CurrentLevel", "separation_processingspeed_data", LevelUp::LevelUp_Separation},
    {"sepaEarning_CurrentLevel", "separation_earning_data", LevelUp::LevelUp_Separation_Earning},
    {"sepaTruckCapacity_CurrentLevel", "separation_truckcapacity_data"},
    {"sepaSpeed_CurrentLevel", "separation_truckspeed_data", LevelUp::LevelUp_Separation_TruckSpeed,
     "sepaTruckExtraSpeed"},
    {"Separation_PermanantHire", "separation_hiretruck_data"},
    9,
    LevelUp::LevelUp_Separation_TruckCapacity_TotalTon,
    "",
    "Trucks"};

const CurrentIncineratorData::Names CurrentIncineratorData::Recycling{
    {RecyclingExtension::ScopeName, GameCurrencyChangeId::P2_Recycling, "Recycling", "RecycleUpgradePanel"},
    {"recycleProcessing_CurrentLevel", "recycling_processing_speed_data", LevelUp::LevelUp_Recycling},
    {"recycleEarning_CurrentLevel", "recycling_earning_data", LevelUp::LevelUp_Recycling_Earning},
    {},
    {"recycleSpeed_CurrentLevel", "recycling_truck_speed_data", LevelUp::LevelUp_Recycling_TruckSpeed}};

const CurrentIncineratorData::Names CurrentIncineratorData::Composter{
    {ComposterExtension::ScopeName, GameCurrencyChangeId::P2_Composter, "Composter", "ComposterUIScreen"},
    {"composterProcessing_CurrentLevel", "composter_processingTime_data", LevelUp::LevelUp_Composter_ProcessingTime},
    {"composterEarning_CurrentLevel", "composter_earning_data", LevelUp::LevelUp_Composter_Earning},
    {"composterCapacity_CurrentLevel", "composter_capacity_data", LevelUp::None, "composter_extra_capacity"},
    {},
    {},
    1e9,
    LevelUp::LevelUp_Composter_Capacity_TotalBag,
    "ComposterGemCapacityLevel",
    "",
    "Processing Time",
    "Capacity"};

// The bags that gems have bought: they stay as many, whatever an expansion brings by now.
static constexpr StoredValue<int> composterGemCapacity{ComposterExtension::ScopeName, "ComposterGemCapacity"};

void CurrentIncineratorData::InitializeData(const BaseIncineratorFactoryData& tuning, const Names& names) {
  speed = tuning.baseProcessingTime;
  UpgradeLine::Building page = names.building;
  std::string truckPage = names.truckPage;
  // Reports know the first chapter's incinerator by its two pages.
  if (&names == &Incinerator && GameChapter::CurrentPrestigeLevel() == 0)
    page.pageTitle = "Optimize", truckPage = "Trucks";
  const auto setUp = [&](UpgradeLine& line, const Names::Line& name, UpgradeLine::Rules rules) {
    if (name.key.empty()) return;
    rules.key = name.key;
    rules.extraKey = name.extraKey;
    rules.id = name.id;
    rules.missions = name.missions;
    line.SetUp(page, std::move(rules));
  };
  setUp(processing, names.processing,
        {.value = tuning.baseProcessingTime.Time(),
         .price = [price = tuning.baseUpgradeCost_Processing, free = tuning.freeLevels_Processing](
                      int level) { return level < free ? IdleCurrency(0) : price(level); },
         .cap = tuning.maxLevel_ProcessingTime,
         .milestones = tuning.milestones_Processing,
         .pattern = "0.00",
         .propertyTitle = names.processingTitle});
  setUp(earning, names.earning,
        {.value = tuning.baseEarning,
         .price = tuning.baseUpgradeCost_Earning,
         .cap = tuning.maxLevel_Earning,
         .propertyTitle = "Earnings"});
  if (!truckPage.empty()) page.pageTitle = truckPage;
  const auto reportCapacity = [this, goal = names.totalCapacity] {
    if (goal == LevelUp::None) return;
    MissionEventHandler::Instance()->TriggerOnReachedLevelUpgrade(goal, GetTotalCapacity(), TruckModel::None);
  };
  setUp(truckCapacity, names.truckCapacity,
        {.value = [tons = tuning.baseTruckCapacity,
                   most = names.mostCapacity](int level) { return std::min<IdleCurrency>(tons(level), most); },
         .price = tuning.baseUpgradeCost_TruckCapacity,
         .cap = tuning.maxLevel_truckCapacity,
         .pattern = "0.00",
         .propertyTitle = names.capacityTitle,
         .report = [=](int) { reportCapacity(); }});
  if (!names.gemCapacityKey.empty()) {
    const DronePurchaseData& prices = tuning.composterExpandPriceData;
    gemCapacity.SetUp(names.building,
                      {.value = [bags = tuning.incereaseCapacityByGem](int level) { return bags * level; },
                       .price = prices,
                       .cap = 1000,
                       .key = names.gemCapacityKey,
                       .pattern = "0",
                       .currency = Currency::Gems,
                       .report =
                           [=, this](int level) {
                             const UpgradeCostArgs paid{GameUpgradeCostSource::GEMS, prices(level - 1)};
                             composterGemCapacity = int(gemCapacity.Amount());
                             truckCapacity.OnUpgraded({truckCapacity.Level(), paid, true});
                             reportCapacity();
                           }});
    if (composterGemCapacity > 0)
      gemCapacity.SetExtra(composterGemCapacity - tuning.incereaseCapacityByGem * gemCapacity.Level());
    composterGemCapacity = int(gemCapacity.Amount());
  }
  setUp(truckSpeed, names.truckSpeed,
        {.value = tuning.baseSpeed.Speed(),
         .price = tuning.baseSpeedUpgradeCost,
         .cap = tuning.maxLevelSpeed,
         .pattern = "0.00",
         .unit = "m/hr",
         .propertyTitle = "Truck Speed"});
  setUp(hire, names.hire,
        {.value = [](int hired) { return hired; },
         .price = PriceList{tuning.truckHire_GemsCost},
         .cap = std::max(0, int(tuning.truckHire_GemsCost.size()) - 1),
         .pattern = "0",
         .currency = Currency::Gems,
         .propertyTitle = "Hire Truck"});
}

float CurrentIncineratorData::GetFinalProcessingSpeedOfManager() const {
  return std::max(1.0f, speed.Speed()(processing.Level()).GetFloat());
}
