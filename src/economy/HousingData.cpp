/*
 * Works out the level-dependent figures of the town's buildings, checks and overrides their
 * tuning, and sets up the running state of a single building. HousingScriptableList numbers its
 * entries by position, and that number links an entry to its remote settings, its trash pile and
 * its TownBuildingType. ApplyRemoteConfig changes the tuning in the list, while
 * HousingCurrentData::InitializeData copies the tuning it is given, so remote values have to be
 * applied earlier to reach that copy. InitializeData then builds one upgrade line for earning and
 * one for trash, reads the stored state into the same object and brings it back within the limits.
 */
#include "economy/HousingData.h"

#include "missions/MissionEventHandler.h"
#include "platform/RemoteValues.h"
#include "save/ScopeExtensions.h"

// Where a level stands between the first and the last value of its range. Behind all ranges the last value stays.
static double Along(const TrashGenerationRanges& ranges, int level, double TrashGenerationRange::*first,
                    double TrashGenerationRange::*last) {
  // maxLevel is exclusive: with ranges 0 to 50 and 50 to 100, level 50 already belongs to the
  // second. The last range is not skipped, so it also takes the levels beyond its end.
  for (const TrashGenerationRange& range : ranges) {
    if (level >= range.maxLevel && &range != &ranges.back()) continue;
    // The divisor stays at 1 or more, so a range without width can't divide by zero. Level 130 in
    // a last range of 50 to 100 gives 80 / 50 = 1.6, which the clamp turns into 1.
    const double part = double(level - range.minLevel) / std::max(1, range.maxLevel - range.minLevel);
    return std::lerp(range.*first, range.*last, std::clamp(part, 0.0, 1.0));
  }
  // Reached only when there is no range, a case that TrashGenerationRanges::Check refuses.
  return 0;
}

// Goes from _maxTime to _minTime, so that levels shorten the time: from 10 to 6 over levels 0 to
// 50, level 25 gives 8.
double HousingScriptable::TrashTime(int level) const {
  return Along(trashGenerationTimeDeductor, level, &TrashGenerationRange::_maxTime, &TrashGenerationRange::_minTime);
}

// Uses the same ranges as TrashTime, so both figures change their pace at the same levels.
double HousingScriptable::BinCapacity(int level) const {
  return Along(trashGenerationTimeDeductor, level, &TrashGenerationRange::_minTrashBinCapacity,
               &TrashGenerationRange::_maxTrashBinCapacity);
}

// Adds one increment for each full 50 levels: level 120 gives 120 / 50 = 2, so the base and the
// first two increments. Negative levels count as 0. Once the increments are used up the
// requirement stays level, because the min keeps the end iterator within the list.
double HousingScriptable::PowerRequirement(int earningLevel) const {
  const size_t steps = std::min(size_t(std::max(0, earningLevel) / 50), powerIncrementOnEvery50.size());
  return std::accumulate(powerIncrementOnEvery50.begin(), powerIncrementOnEvery50.begin() + ptrdiff_t(steps),
                         basePowerrequirement);
}

// The ranges must join from level 0 on without gap or overlap, because Along takes the first one
// that ends above the level and doesn't look for holes. 0 to 50 and 50 to 120 pass; 0 to 50 and 51
// to 120 fail, as next is 50.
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

// Moving an entry changes its id, and with it the remote key and the TownBuildingType value that
// it answers to.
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
  // A full copy, so fields that VisitFields doesn't name keep their values when ApplyRemoteConfig
  // assigns the house back.
  HousingScriptable house;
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
    // Remote settings reach only the starting time of the first range; later ranges keep theirs.
    // front() needs a range to be there already.
    visitor("baseProcessingTime", house.trashGenerationTimeDeductor.front()._maxTime);
    visitor("baseUpgradeCost_TrashGeneration", house.baseUpgradeCost_TrashGeneration.baseUpgradeCost);
    visitor("multiPlierRange_TrashGeneration", house.baseUpgradeCost_TrashGeneration.multiPlierRange);
    visitor("MAX_UPGRADE_LEVEL_TRASH_GENERATION", house.MAX_UPGRADE_TrashGeneration);
    visitor("initialPowerRequirement", house.basePowerrequirement);
    visitor("powerIncrementOnEvery50", house.powerIncrementOnEvery50);
  }
};

struct RemoteTrashPile {
  // The defaults stand for an incomplete entry: ids start at 0, so -1 finds no house, and a value
  // of 0 is turned down.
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
    house = remote.house;
  }
  RemoteTrashPiles piles;
  RemoteValues::Read(piles, "town_trash_pile_data");
  for (const RemoteTrashPile& pile : piles.data) {
    const auto house = std::ranges::find(housingScriptables, pile.Id, &HousingScriptable::uniqueId);
    // An unknown id is passed over without a message. A known house with a value of 0 or less is
    // logged and keeps its maxCount.
    if (house == housingScriptables.end()) continue;
    if (pile.trashPileValue > 0) {
      house->maxCount = pile.trashPileValue;
    } else {
      LogError("remote.json: town_trash_pile_data: {} must have some trash", house->_name);
    }
  }
}

struct HouseLines {
  DataProviderEnum earning = DataProviderEnum::None, trash = DataProviderEnum::None;
};
static HouseLines LinesOf(TownBuildingType building) {
  using Building = TownBuildingType;
  using Line = DataProviderEnum;
  // Built once, at the first call. A building without an entry here gets None for both of its
  // lines and a log message.
  static const std::map<Building, HouseLines> lines = {
      {Building::House_1, {Line::joe_house_earning_data, Line::joe_house_trashgeneration_data}},
      {Building::House_2, {Line::samhouse_earning_data, Line::samhouse_trashgeneration_data}},
      {Building::House_3, {Line::harry_house_earning_data, Line::harry_house_trashgeneration_data}},
      {Building::House_4, {Line::lana_house_earning_data, Line::lana_house_trashgeneration_data}},
      {Building::House_5, {Line::marget_house_earning_data, Line::marget_house_trashgeneration_data}},
      {Building::Park, {Line::centralpark_earning_data, Line::centralpark_trashgeneration_data}},
      {Building::Bakery, {Line::dominic_bakery_earning_data, Line::dominic_bakery_trashgeneration_data}},
      {Building::CoffeeShop, {Line::stardust_coffee_earning_data, Line::stardust_coffee_trashgeneration_data}},
      {Building::Port, {Line::port_of_liberty_earning_data, Line::port_of_liberty_trashgeneration_data}},
      {Building::PoliceStation, {Line::liberty_precinct_earning_data, Line::liberty_precinct_trashgeneration_data}},
      {Building::FireStation, {Line::blaze_brigade_earning_data, Line::blaze_brigade_trashgeneration_data}},
      {Building::BarberShop, {Line::stlye_clippers_earning_data, Line::stlye_clippers_trashgeneration_data}},
      {Building::Pub, {Line::tipseytavern_earning_data, Line::tipseytavern_trashgeneration_data}},
      {Building::Bank, {Line::marrowbybank_earning_data, Line::marrowbybank_trashgeneration_data}},
      {Building::School, {Line::laurence_school_earning_data, Line::laurence_school_trashgeneration_data}},
      {Building::Hospital, {Line::getwell_hospital_earning_data, Line::getwell_hospital_trashgeneration_data}},
      {Building::Offices, {Line::pineapple_inc_earning_data, Line::pineapple_inc_trashgeneration_data}},
      {Building::CentralOffice, {Line::centraloffice_earning_data, Line::centraloffice_trashgeneration_data}},
      {Building::PatriotPlaza_Office, {Line::patroitplaza_earning_data, Line::patroitplaza_trashgeneration_data}},
      {Building::IceCream, {Line::iceparlour_earning_data, Line::iceparlour_trashgeneration_data}},
      {Building::FastFood, {Line::dashndine_earning_data, Line::dashndine_trashgeneration_data}},
      {Building::SuperMarket, {Line::eaglemart_earning_data, Line::eaglemart_trashgeneration_data}},
      {Building::Megamall, {Line::capitalmal_earning_data, Line::capitalmal_trashgeneration_data}},
      {Building::Hotel, {Line::hilltopHotel_earning_data, Line::hilltopHotel_trashgeneration_data}},
      {Building::Train_Station, {Line::train_station_earning_data, Line::train_station_trashgeneration_data}},
      {Building::Gym, {Line::gym_earning_data, Line::gym_trashgeneration_data}},
      {Building::Museum, {Line::museum_earning_data, Line::museum_trashgeneration_data}},
      {Building::Stadium, {Line::stadium_earning_data, Line::stadium_trashgeneration_data}},
      {Building::Airport, {Line::airport_earning_data, Line::airport_trashgeneration_data}},
      {Building::Tv_Tower, {Line::tv_tower_earning_data, Line::tv_tower_trashgeneration_data}},
      {Building::Beach, {Line::beach_earning_data, Line::beach_trashgeneration_data}}};
  const auto found = lines.find(building);
  if (found != lines.end()) return found->second;
  LogError("House id is wrong to fetch earning ENUM for data provider");
  return {};
}

void HousingCurrentData::InitializeData(const HousingScriptable& tuning) {
  baseData = tuning;
  const UpgradeLine::Building building{OldTownExtension::ScopeName, GameCurrencyChangeId::OldTown, tuning._name,
                                       "HousingUpgradePanel"};
  // Relies on TownBuildingType having the same order as the list, since uniqueId is the position
  // there.
  const TownBuildingType house = TownBuildingType(tuning.uniqueId);
  // The inner lambda copies house and line, so it can still be called after InitializeData has
  // returned.
  const auto report = [house](TownBuildingUpgradeType line) {
    return [=](int level) { MissionEventHandler::Instance()->TriggerOnTownBuildingUpgrade(house, level, line); };
  };
  earning.SetUp(building, {.value = tuning.baseEarning,
                           .price = tuning.baseUpgradeCost_Earning,
                           .cap = tuning.MAX_UPGRADE_Earning,
                           .milestones = tuning.milestones_Earning,
                           .id = LinesOf(house).earning,
                           .propertyTitle = "Upgrade " + tuning._name,
                           .report = report(TownBuildingUpgradeType::Earning)});
  // This lambda holds its own copy of the tuning and doesn't depend on the reference that was
  // passed in.
  trashGeneration.SetUp(building, {.value = [tuning](int level) { return tuning.TrashTime(level); },
                                   .price = tuning.baseUpgradeCost_TrashGeneration,
                                   .cap = tuning.MAX_UPGRADE_TrashGeneration,
                                   .milestones = tuning.milestones_TrashGeneration,
                                   .pattern = "0.00",
                                   .id = LinesOf(house).trash,
                                   .propertyTitle = "Upgrade Trash Bin",
                                   .report = report(TownBuildingUpgradeType::TrashGenerationSpeed)});
  // Has to come before the two limits below, which are meant for the stored values and not for the
  // defaults.
  AppStatic::DataSystem().ReadObject(OldTownExtension::ScopeName, Key(), *this);
  // The capacity may have shrunk since the state was stored: 80 stored with room for 60 becomes
  // 60.
  currentTrash = std::clamp(currentTrash, 0.0f, BinCapacity());
  // The longer of the two times is the cap, so a first timer above the regular time isn't cut.
  // With firstTimer 5 and an amount of 8, a stored 100 becomes 8 and a stored 3 stays.
  timer = std::min(timer, std::max(firstTimer, trashGeneration.Amount()));
}

// Must use the same Key() as the read in InitializeData, or the state isn't found again.
void HousingCurrentData::SaveData() const { OldTownExtension::SetOldTownObject(Key(), *this); }
