#pragma once

#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/TownBuildingType.h"

// How often a house throws trash out and how much its bin holds, over some of its levels: from the first values at the
// first level to the last values at the last level, where the next range goes on.
struct TrashGenerationRange {
  int minLevel = 0, maxLevel = 0;
  double _maxTime = 0, _minTime = 0;
  double _minTrashBinCapacity = 0, _maxTrashBinCapacity = 0;
  FIELDS(minLevel, maxLevel, _maxTime, _minTime, _minTrashBinCapacity, _maxTrashBinCapacity)
};

// The ranges of all levels, one after the other without a gap, from level 0 on.
struct TrashGenerationRanges : std::vector<TrashGenerationRange> {
  using vector::vector;
  void Check() const;
};

// What designers set for one building of the old town.
struct HousingScriptable {
  // The plot's number.
  int uniqueId = 0;
  // For designers and reports; players read the text of their language.
  std::string _name;
  BaseEarning baseEarning;
  BaseUpgradeCost baseUpgradeCost_Earning;
  int MAX_UPGRADE_Earning = 0;
  std::vector<int> milestones_Earning;
  BaseUpgradeCost baseUpgradeCost_TrashGeneration;
  int MAX_UPGRADE_TrashGeneration = 0;
  std::vector<int> milestones_TrashGeneration;
  // How often the house throws out trash and how much its bin holds, by level. There is at least one range.
  TrashGenerationRanges trashGenerationTimeDeductor = TrashGenerationRanges(1);
  // After so many earning levels a building needs more power.
  static constexpr int powerIncrementFrequency = 50;
  // The megawatts that the building needs at first, and how many more after each `powerIncrementFrequency` levels.
  double basePowerrequirement = 0;
  std::vector<double> powerIncrementOnEvery50;
  // Tons of trash that lie on the plot at first.
  int maxCount = 0;

  static const HousingScriptable& Of(int plotId);
  double TrashTime(int level) const;
  double BinCapacity(int level) const;
  double PowerRequirement(int earningLevel) const;
  FIELDS(uniqueId, _name, baseEarning, baseUpgradeCost_Earning, MAX_UPGRADE_Earning, milestones_Earning,
         baseUpgradeCost_TrashGeneration, MAX_UPGRADE_TrashGeneration, milestones_TrashGeneration,
         trashGenerationTimeDeductor, basePowerrequirement, powerIncrementOnEvery50, maxCount)
};

// All buildings of the old town, each at its number: content/tuning/all_house_list_data.json. What most of them have in
// common stands there once, as "everyHouse"; a building names only what is its own.
struct HousingScriptableList {
  HousingScriptableList();
  std::array<HousingScriptable, plotCount> housingScriptables;
  void Check() const;
  // "town_trash_pile_data" says how much trash lies on the plots, "old_town_house_3" changes a house.
  void ApplyRemoteConfig(const std::string& key);
  void VisitFields(FieldVisitor& visitor) {
    for (HousingScriptable& house : housingScriptables) visitor("everyHouse", house);
    visitor("housingScriptables", housingScriptables);
  }
};

// Where a citizen is with the trash.
enum class HumanStateToDropTrash { ProducingTrash, GoingToTrashBin, ComingBackToHome };

// One building as the player has raised it, and what goes on there. It is stored as one record.
class HousingCurrentData {
 public:
  void InitializeData(const HousingScriptable& tuning);
  void SaveData() const;

  // Cash for each ton, and the seconds until the next trash.
  UpgradeLine earning, trashGeneration;
  float BinCapacity() const { return float(baseData.BinCapacity(trashGeneration.Level())); }
  float PowerRequirement() const { return float(baseData.PowerRequirement(earning.Level())); }

  // Tons in the bin; seconds until the citizen goes; cash that waits to be collected.
  float currentTrash = 0;
  static constexpr float firstTimer = 60;
  float timer = firstTimer;
  HumanStateToDropTrash humanState = HumanStateToDropTrash::ProducingTrash;
  IdleCurrency moneyToCollect;

  void VisitFields(FieldVisitor& visitor) {
    // There are two lines, but a save has four levels: the bin's size has that of the trash, the need for power that of
    // the earning.
    visitor("currentLevel_trashGeneration", trashGeneration);
    visitor("currentLevel_trashCapacity", trashGeneration);
    visitor("currentLevel_earning", earning);
    visitor("currentLevel_PowerRequire", earning);
    visitor("currentTrash", currentTrash);
    visitor("timer", timer);
    visitor("humanState", humanState);
    visitor("moneyToCollect", moneyToCollect);
  }

 private:
  std::string Key() const { return "housing_stage" + std::to_string(baseData.uniqueId); }

  HousingScriptable baseData;
};
