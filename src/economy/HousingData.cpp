#include "economy/HousingData.h"

#include "missions/MissionEventHandler.h"
#include "save/ScopeExtensions.h"

// Where a level stands between the first and the last value of its range. Behind all ranges the last value stays.
static double Along(const TrashGenerationRanges& ranges, int level, double TrashGenerationRange::*first,
                    double TrashGenerationRange::*last) {
  for (const TrashGenerationRange& range : ranges) {
    if (level >= range.maxLevel && &range != &ranges.back()) continue;
    const double part = double(level - range.minLevel) / std::max(1, range.maxLevel - range.minLevel);
    return std::lerp(range.*first, range.*last, std::clamp(part, 0.0, 1.0));
  }
  return 0;
}

double HousingScriptable::TrashTime(int level) const {
  return Along(trashGenerationTimeDeductor, level, &TrashGenerationRange::_maxTime, &TrashGenerationRange::_minTime);
}

double HousingScriptable::BinCapacity(int level) const {
  return Along(trashGenerationTimeDeductor, level, &TrashGenerationRange::_minTrashBinCapacity,
               &TrashGenerationRange::_maxTrashBinCapacity);
}

double HousingScriptable::PowerRequirement(int earningLevel) const {
  const size_t steps = std::min(size_t(std::max(0, earningLevel) / 50), powerIncrementOnEvery50.size());
  return std::accumulate(powerIncrementOnEvery50.begin(), powerIncrementOnEvery50.begin() + ptrdiff_t(steps),
                         basePowerrequirement);
}

void TrashGenerationRanges::Check() const {
  if (empty()) throw WrongValue("there must be a range");
  int next = 0;
  for (const TrashGenerationRange& range : *this) {
    if (range.minLevel != next || range.maxLevel <= next)
      throw WrongValue(fmt::format("a range must begin at level {}", next));
    if (std::min(range._minTime, range._minTrashBinCapacity) <= 0) {
      throw WrongValue(fmt::format("times and bins from level {} on must be above 0", next));
    }
    next = range.maxLevel;
  }
}

HousingScriptableList::HousingScriptableList() {
  for (size_t id = 0; id < housingScriptables.size(); ++id) housingScriptables[id].uniqueId = int(id);
}

void HousingScriptableList::Check() const {
  for (size_t id = 0; id < housingScriptables.size(); ++id) {
    if (housingScriptables[id].uniqueId != int(id)) throw WrongValue(fmt::format("building {} isn't at its place", id));
  }
}

// The first 24 buildings and the last seven have their ids in two rows.
static DataProviderEnum ProviderOf(int building, int line) {
  if (building < 0 || building > 30) {
    LogError("House id is wrong to fetch earning ENUM for data provider");
    return DataProviderEnum::None;
  }
  return DataProviderEnum((building < 24 ? 30 + 2 * building : 111 + 2 * (building - 24)) + line);
}

void HousingCurrentData::InitializeData(const HousingScriptable& tuning) {
  baseData = tuning;
  const UpgradeLine::Building building{OldTownExtension::ScopeName, GameCurrencyChangeId::OldTown, tuning._name,
                                       "HousingUpgradePanel"};
  const auto report = [id = TownBuildingType(tuning.uniqueId)](TownBuildingUpgradeType line) {
    return [=](int level) { MissionEventHandler::Instance()->TriggerOnTownBuildingUpgrade(id, level, line); };
  };
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_UPGRADE_Earning,
                           .milestones = tuning.milestones_Earning,
                           .id = ProviderOf(tuning.uniqueId, 0),
                           .propertyTitle = "Upgrade " + tuning._name,
                           .report = report(TownBuildingUpgradeType::Earning)});
  trashGeneration.SetUp(building, {.value = [tuning](int level) { return tuning.TrashTime(level); },
                                   .price = tuning.baseUpgradeCost_TrashGeneration,
                                   .cap = tuning.MAX_UPGRADE_TrashGeneration,
                                   .milestones = tuning.milestones_TrashGeneration,
                                   .pattern = "0.00",
                                   .id = ProviderOf(tuning.uniqueId, 1),
                                   .propertyTitle = "Upgrade Trash Bin",
                                   .report = report(TownBuildingUpgradeType::TrashGenerationSpeed)});
  AppStatic::DataSystem().ReadObject(OldTownExtension::ScopeName, Key(), *this);
  currentTrash = std::clamp(currentTrash, 0.0f, BinCapacity());
  timer = std::min(timer, std::max(firstTimer, trashGeneration.Amount()));
}

void HousingCurrentData::SaveData() const { OldTownExtension::SetOldTownObject(Key(), *this); }
