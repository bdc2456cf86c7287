#include "plants/DumpyardData.h"

#include "save/ScopeExtensions.h"

struct CurrentDumpyardData::Names {
  UpgradeLine::Building building;
  struct Line {
    const char* key;
    const char* id;
    TypeOfLevelUp missions;
  } capacity, earning, expand;
  // The keys under which the tons given by offers and by adverts are stored.
  const char *rewardKey, *advertKey;
};

static constexpr const char* advertKey = "DumpYardCurrentLevel_Expand_With_RV_v2";

void CurrentDumpyardData::InitializeData(const BaseDumpyardData& tuning) {
  static const Names names{
      {DumpYardExtension::ScopeName, GameCurrencyChangeId::DumpYard, "Dumpyard", "DumpyardUpgradePanel"},
      {"DumpCurrentLevel_Capacity", "dumpyard_capacity_data_provider", TypeOfLevelUp::LevelUp_DumpYard},
      {"DumpCurrentLevel_Earning", "dumpyard_earning_data_provider", TypeOfLevelUp::LevelUp_DumpYard_Earning},
      {"DumpYradCurrentLevel_Expand", "dumpyard_expand_data_provider", TypeOfLevelUp::None},
      "DumpYard_ExtraCapacity",
      advertKey};
  InitializeData(tuning, names);
}

void CurrentDumpyardData::InitializeData(const BaseDumpyardData& tuning, const Names& names) {
  tonsByAdvert = tuning.dumpyardExpandUsingRV;
  capacity.SetUp(names.building, {.value = tuning.baseCapacity,
                                  .price = tuning.baseUpgradeCost_Capacity,
                                  .cap = tuning.maxLevel_Capacity,
                                  .key = names.capacity.key,
                                  .extraKey = names.rewardKey,
                                  .milestones = tuning.milestones_Capacity,
                                  .pattern = "0.0",
                                  .id = names.capacity.id,
                                  .propertyTitle = "Capacity",
                                  .missions = names.capacity.missions});
  earning.SetUp(names.building, {.value = tuning.baseEarning,
                                 .price = tuning.baseUpgradeCost_Earning,
                                 .cap = tuning.maxLevel_Earning,
                                 .key = names.earning.key,
                                 .milestones = tuning.milestones_Earning,
                                 .id = names.earning.id,
                                 .propertyTitle = "Earnings",
                                 .missions = names.earning.missions});
  expand.SetUp(names.building, {.value = SumOfFirst{tuning.dumpYardExpandCapacity},
                                .price = tuning.baseUpgradeCost_Expand,
                                .cap = int(tuning.dumpYardExpandCapacity.size()),
                                .key = names.expand.key,
                                .extraKey = names.advertKey,
                                .pattern = "0.0",
                                .currency = Currency::Gems,
                                .id = names.expand.id,
                                .propertyTitle = "Expand",
                                .missions = names.expand.missions});
}

double CurrentDumpyardData::TonsByAdvert(int chapter) const {
  return tonsByAdvert.empty() ? 0 : tonsByAdvert[size_t(std::clamp(chapter, 0, int(tonsByAdvert.size()) - 1))];
}

void CurrentDumpyardData::AddDumpyardCapacity_By_Rv(int chapter) {
  expand.AddExtra(TonsByAdvert(chapter));
  expand.OnUpgraded({expand.Level(), {GameUpgradeCostSource::RV_AD, 1}, true});
}

static constexpr const char* scrapyardKey = "P4_ScrapYard";

void CurrentDumpYardData_2_P4::InitializeData(const BaseDumpYardData_2_P4& tuning) {
  static const Names names{
      {P4DumpyardExtension::ScopeName, GameCurrencyChangeId::P4_DumpYard, "DumpYard_2", "DumpYardUpgradePanel_2"},
      {"", "dumpYard_2_capacity_data_provider", TypeOfLevelUp::LevelUp_Scrapyard_Capacity},
      {"", "dumpYard_2_earning_data_provider", TypeOfLevelUp::LevelUp_Scrapyard_Earning},
      {"", "dumpYard_2_expand_data_provider", TypeOfLevelUp::None},
      "",
      ""};
  CurrentDumpyardData::InitializeData(tuning, names);
  AppStatic::DataSystem().ReadObject(P4DumpyardExtension::ScopeName, scrapyardKey, *this);
}

void CurrentDumpYardData_2_P4::SaveData() const { P4DumpyardExtension::SetP4DumpYardObject(scrapyardKey, *this); }

void CurrentDumpYardData_2_P4::VisitFields(FieldVisitor& visitor) {
  double advertTons = expand.Extra();
  visitor("CurrentLevel_Capacity", capacity);
  visitor("CurrentLevel_Earning", earning);
  visitor("CurrentLevel_Expand", expand);
  visitor("CurrentRv_Expand", advertTons);
  visitor("totalDumpCollected", totalDumpCollected);
  expand.SetExtra(advertTons);
}

void FixDumpYardDataOnUpgradeCommand::Execute() {
  static constexpr const char* oldKey = "DumpYardCurrentLevel_Expand_With_RV";
  if (!DumpYardExtension::HasDumpYardKey(oldKey)) return;
  const int tons = DumpYardExtension::GetDumpYardValue<int>(oldKey);
  if (tons > 0) DumpYardExtension::SetDumpYardValue(advertKey, double(tons));
  DumpYardExtension::DeleteDumpYardKey(oldKey);
}
