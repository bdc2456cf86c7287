#include "town/HousingData.h"

#include "core/MissionEventHandler.h"
#include "core/ScriptableObjectProvider.h"
#include "platform/RemoteValues.h"
#include "save/ScopeExtensions.h"

// A value at a level: it changes evenly from the first to the last value of the level's range. Beyond all ranges the
// last value stays.
static double Along(const TrashGenerationRanges& ranges, int level, double TrashGenerationRange::*first,
                    double TrashGenerationRange::*last) {
  for (const TrashGenerationRange& range : ranges) {
    if (level >= range.maxLevel && &range != &ranges.back()) continue;
    const double part = double(level - range.minLevel) / std::max(1, range.maxLevel - range.minLevel);
    return std::lerp(range.*first, range.*last, std::clamp(part, 0.0, 1.0));
  }
  return 0;
}

const HousingScriptable& HousingScriptable::Of(int plotId) {
  return ScriptableObjectProvider::Get<HousingScriptableList>("all_house_list_data")
      .housingScriptables.at(size_t(plotId));
}

double HousingScriptable::TrashTime(int level) const {
  return Along(trashGenerationTimeDeductor, level, &TrashGenerationRange::_maxTime, &TrashGenerationRange::_minTime);
}

double HousingScriptable::BinCapacity(int level) const {
  return Along(trashGenerationTimeDeductor, level, &TrashGenerationRange::_minTrashBinCapacity,
               &TrashGenerationRange::_maxTrashBinCapacity);
}

double HousingScriptable::PowerRequirement(int earningLevel) const {
  const size_t steps =
      std::min(size_t(std::max(0, earningLevel) / powerIncrementFrequency), powerIncrementOnEvery50.size());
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

namespace {

// How remote settings write down a house.
struct OldTownRemoteData {
  HousingScriptable house;
  // 0 and false leave the house's power as it is.
  double initialPowerRequirement = 0;
  bool isNewLogic_Power = false;
  std::vector<double> powerIncrementOnEvery50{};
  HousingScriptable Result() const {
    HousingScriptable result = house;
    if (initialPowerRequirement > 0) result.basePowerrequirement = initialPowerRequirement;
    if (isNewLogic_Power && !powerIncrementOnEvery50.empty()) result.powerIncrementOnEvery50 = powerIncrementOnEvery50;
    return result;
  }
  void Check() const {
    house.baseEarning.Check();
    house.baseUpgradeCost_Earning.Check();
    house.baseUpgradeCost_TrashGeneration.Check();
    house.trashGenerationTimeDeductor.Check();
    if (house.baseUpgradeCost_Earning.multiPlierRange.empty() ||
        house.baseUpgradeCost_TrashGeneration.multiPlierRange.empty())
      throw WrongValue("every level would cost the same");
  }
  void VisitFields(FieldVisitor& visitor) {
    visitor("baseEarning", house.baseEarning.baseEarniong);
    visitor("earningMultiPlier", house.baseEarning.earningMultiPlier);
    visitor("baseUpgradeCost_Earning", house.baseUpgradeCost_Earning.baseUpgradeCost);
    visitor("multiPlierRange_earning", house.baseUpgradeCost_Earning.multiPlierRange);
    visitor("MAX_UPGRADE_LEVEL_EARNING", house.MAX_UPGRADE_Earning);
    visitor("baseProcessingTime", house.trashGenerationTimeDeductor.front()._maxTime);
    visitor("baseUpgradeCost_TrashGeneration", house.baseUpgradeCost_TrashGeneration.baseUpgradeCost);
    visitor("multiPlierRange_TrashGeneration", house.baseUpgradeCost_TrashGeneration.multiPlierRange);
    visitor("MAX_UPGRADE_LEVEL_TRASH_GENERATION", house.MAX_UPGRADE_TrashGeneration);
    visitor("initialPowerRequirement", initialPowerRequirement);
    visitor("isNewLogic_Power", isNewLogic_Power);
    visitor("powerIncrementOnEvery50", powerIncrementOnEvery50);
  }
};

struct RemoteTrashPile {
  int Id = -1, trashPileValue = 0;
  FIELDS(Id, trashPileValue)
};
struct RemoteTrashPiles {
  std::vector<RemoteTrashPile> data;
  FIELDS(data)
};

}  // namespace

void HousingScriptableList::ApplyRemoteConfig(const std::string& /*key*/) {
  for (HousingScriptable& house : housingScriptables) {
    OldTownRemoteData remote{house};
    RemoteValues::Read(remote, fmt::format("old_town_house_{}", house.uniqueId));
    house = remote.Result();
  }
  RemoteTrashPiles piles;
  RemoteValues::Read(piles, "town_trash_pile_data");
  for (const RemoteTrashPile& pile : piles.data) {
    const auto house = std::ranges::find(housingScriptables, pile.Id, &HousingScriptable::uniqueId);
    if (house == housingScriptables.end()) continue;
    if (pile.trashPileValue > 0) {
      house->maxCount = pile.trashPileValue;
    } else {
      LogError("remote.json: town_trash_pile_data: {} must have some trash", house->_name);
    }
  }
}

// The id of a house's upgrade line, such as "joe_house_earning_data" or "joe_house_trashgeneration_data".
static std::string LineId(TownBuildingType building, const char* line) {
  using Building = TownBuildingType;
  static const std::map<Building, std::string> names = {{Building::House_1, "joe_house"},
                                                        {Building::House_2, "samhouse"},
                                                        {Building::House_3, "harry_house"},
                                                        {Building::House_4, "lana_house"},
                                                        {Building::House_5, "marget_house"},
                                                        {Building::Park, "centralpark"},
                                                        {Building::Bakery, "dominic_bakery"},
                                                        {Building::CoffeeShop, "stardust_coffee"},
                                                        {Building::Port, "port_of_liberty"},
                                                        {Building::PoliceStation, "liberty_precinct"},
                                                        {Building::FireStation, "blaze_brigade"},
                                                        {Building::BarberShop, "stlye_clippers"},
                                                        {Building::Pub, "tipseytavern"},
                                                        {Building::Bank, "marrowbybank"},
                                                        {Building::School, "laurence_school"},
                                                        {Building::Hospital, "getwell_hospital"},
                                                        {Building::Offices, "pineapple_inc"},
                                                        {Building::CentralOffice, "centraloffice"},
                                                        {Building::PatriotPlaza_Office, "patroitplaza"},
                                                        {Building::IceCream, "iceparlour"},
                                                        {Building::FastFood, "dashndine"},
                                                        {Building::SuperMarket, "eaglemart"},
                                                        {Building::Megamall, "capitalmal"},
                                                        {Building::Hotel, "hilltopHotel"},
                                                        {Building::Train_Station, "train_station"},
                                                        {Building::Gym, "gym"},
                                                        {Building::Museum, "museum"},
                                                        {Building::Stadium, "stadium"},
                                                        {Building::Airport, "airport"},
                                                        {Building::Tv_Tower, "tv_tower"},
                                                        {Building::Beach, "beach"}};
  const auto found = names.find(building);
  if (found != names.end()) return found->second + line;
  LogError("House {} has no name for its upgrade lines", int(building));
  return "";
}

void HousingCurrentData::InitializeData(const HousingScriptable& tuning) {
  baseData = tuning;
  const UpgradeLine::Building building{OldTownExtension::ScopeName, GameCurrencyChangeId::OldTown, tuning._name,
                                       "HousingUpgradePanel"};
  const TownBuildingType house = TownBuildingType(tuning.uniqueId);
  const auto report = [house](TownBuildingUpgradeType line) {
    return [=](int level) { MissionEventHandler::Instance()->TriggerOnTownBuildingUpgrade(house, level, line); };
  };
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_UPGRADE_Earning,
                           .milestones = tuning.milestones_Earning,
                           .id = LineId(house, "_earning_data"),
                           .propertyTitle = "Upgrade " + tuning._name,
                           .report = report(TownBuildingUpgradeType::Earning)});
  trashGeneration.SetUp(building, {.value = [tuning](int level) { return tuning.TrashTime(level); },
                                   .price = tuning.baseUpgradeCost_TrashGeneration,
                                   .cap = tuning.MAX_UPGRADE_TrashGeneration,
                                   .milestones = tuning.milestones_TrashGeneration,
                                   .pattern = "0.00",
                                   .id = LineId(house, "_trashgeneration_data"),
                                   .propertyTitle = "Upgrade Trash Bin",
                                   .report = report(TownBuildingUpgradeType::TrashGenerationSpeed)});
  AppStatic::DataSystem().ReadObject(OldTownExtension::ScopeName, Key(), *this);
  currentTrash = std::clamp(currentTrash, 0.0f, BinCapacity());
  timer = std::min(timer, std::max(firstTimer, trashGeneration.Amount()));
}

void HousingCurrentData::SaveData() const { OldTownExtension::SetOldTownObject(Key(), *this); }
