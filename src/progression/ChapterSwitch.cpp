#include "progression/ChapterSwitch.h"

#include "core/App.h"
#include "economy/DataStructure.h"
#include "economy/Global_Data_Provider.h"
#include "economy/PersistentTimerHandler.h"
#include "economy/PrestigeLevelData.h"
#include "engine/Preferences.h"
#include "missions/MissionHandler.h"
#include "names/P4_NewTownBuildingEnum.h"
#include "progression/PrestigeHandler.h"
#include "save/PlayerPrefsHandler.h"
#include "save/ScopeExtensions.h"
#include "town/TrashPileData.h"
#include "tutorials/FTUE_Handler.h"

using Keys = PlayerPrefsHandler;

static void CountMissions() {
  static const StoredValue<int> missionSequenceNumber("mission", "missionSequenceNumber");
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  if (missions) missionSequenceNumber = missionSequenceNumber + missions->missionController.GetAllMissionsCount();
}

static void EndMissions() {
  Keys::DeleteAllMissionsProgressData();
  for (const char* key : {"cached_mission_chapter_json", "cached_mission_json"}) Preferences::Get().Delete(key);
  Preferences::Get().Flush();
}

int ChapterSwitch::GetLastTrashPileOrHouseId(int level) {
  return std::max(0, PrestigeHandler::FirstPlot(std::clamp(level, 0, PrestigeHandler::PRESTIGE_MAX_LEVEL)) - 1);
}

static void ClearPiles() {
  const int last = ChapterSwitch::GetLastTrashPileOrHouseId(PrestigeHandler::CurrentPrestigeLevel());
  for (int id = 0; id <= last; ++id) TrashPileScript::StoreAsCleared(id);
}

// Stores a finished old town, as the fourth chapter finds it. Where a record is given, the members that aren't named
// keep their defaults.
static void SetPlayerPrefs() {
  using Json = boost::json::value;
  struct Entry {
    const char *scope, *key;
    Json value;
  };
  const auto record = [](const boost::json::value& members) -> Json { return boost::json::string(WriteJson(members)); };
  const auto trucks = [&](int count) { return record({{"truckCurrentQuantity", count}}); };
  const Json seen = record({{"is_FTUEDone", true}});
  ClearPiles();
  FTUE_Handler::CompleteAllFTUE();
  const std::vector<Entry> entries{
      {"ftue_common", Keys::Vormlake_FTUE, 1},
      {"ftue_common", Keys::isDriverWakeUpFTUEDone, 1},
      {"ftue_common", Keys::isPrestige_2_FTUEDone, 1},
      {"dumpyard", Keys::DumpyardVormlake_FTUE, 1},
      {"incinerator", Keys::isIncineratoUnlockFTUEDone, 1},
      {"incinerator", Keys::IncineratorVormlake_FTUE, 1},
      {"old_town", Keys::CurrentTrashPile, 4},
      {"global", Keys::NOTIFICATION_ENABLE, 1},
      {"recycling", Keys::IsRecyclingUnlock, 1},
      {"separation", Keys::IsSeparationUnlock, 1},
      {"composter", Keys::isComposter_FTUEDone, 1},
      {"farm_hub", Keys::isFarmHUB_FTUEDone,
       record({{"is_FarmHUBUnlock", true}, {"is_FTUEDone", true}, {"current_Tutorial", 3}})},
      {"farm_land", Keys::isFarmLand_FTUEDone, seen},
      {"farm_warehouse", Keys::FARM_WAREHOUSE_FTUE_KEY, seen},
      {"farmer_market", Keys::FARMERS_MARKET_FTUE_KEY, seen},
      {"recycling_warehouse", Keys::allFTUEData,
       record({{"isPrestige_3_FTUEDone", true}, {"isPrestige_3_FTUEDone_Part2", true}})},
      {"municipality", Keys::HumanDataToSave, record({{"humanCount", 5}})},
      {"truck_depot", Keys::TruckData1, trucks(5)},
      {"truck_depot", Keys::TruckData2, trucks(3)},
      {"truck_depot", Keys::TruckData3, trucks(2)},
      {"truck_depot", Keys::Drone, trucks(1)},
      {"truck_depot", Keys::heli, trucks(1)}};
  for (const Entry& entry : entries) {
    AppStatic::DataSystem().SetValue(entry.scope, entry.key, entry.value);
  }
  // The new town's houses of the third chapter are stored as finished.
  boost::json::array buildings;
  for (int id = 0; id < 4; ++id) {
    buildings.push_back({{"buildingIdEnum", id}, {"isBuildingComplete", true}});
    const std::string key = Keys::P4_NewTownBuilding + EnumName(P4_NewTownBuildingEnum(id));
    boost::json::value building = P4NewTownBuildingExtension::GetP4NewTownBuildingObject<boost::json::value>(key);
    if (!building.is_object()) building = boost::json::object();
    building.get_object()["isConstructionCompleted"] = true;
    P4NewTownBuildingExtension::SetP4NewTownBuildingObject(key, building);
  }
  P4NewTownBuildingExtension::SetP4NewTownBuildingObject("BuildingData", boost::json::value(std::move(buildings)));
}

static void GiveStartingMoney() {
  const RewardDataOnPrestige& reward = ChapterSwitch::newTownReward;
  const Ref<DataStructure> wallet = DataStructure::Instance();
  if (!wallet) return;
  wallet->SetTotalTrashCollected(0);
  wallet->SetGameCashValue(reward.cashReward);
  wallet->UpdateBiz(reward.bizCashReward, false);
  wallet->UpdateGems(reward.gemsCashReward, false);
  wallet->AddTicket(reward.adTicketReward);
  wallet->StoreData();
}

namespace {
using Json = boost::json::value;
// A number in a record that is deleted when the last chapter begins. It's kept, as it was paid for or given for good.
struct Kept {
  const char *scope, *key, *member;
  // The number that says how much of it was paid for, where cash has bought the rest.
  const char* paidFor = member;
  Json Record() const { return AppStatic::DataSystem().GetObject<Json>(scope, key, boost::json::object()); }
  // Zero where there is none.
  Json Number(const char* name) const {
    const Json record = Record();
    const Json* const number = record.is_object() ? record.get_object().if_contains(name) : nullptr;
    return number && number->is_number() ? *number : Json(0);
  }
  void Set(const Json& number) const {
    Json record = Record();
    if (!record.is_object()) record = boost::json::object();
    record.get_object()[member] = number;
    AppStatic::DataSystem().SetObject(scope, key, record);
  }
};
}  // namespace

// What gems, tickets and offers have brought outlives the last chapter's start: here what is part of a record, and as
// KEPT keys of PlayerPrefsHandler what is stored alone. Nobody knows which adverts were tickets, so both count.
static constexpr Kept paidFor[] = {
    {"power_plant", Keys::PP_PowerPlantDataToSave, "currentLvl_Expand"},
    {"power_plant", Keys::PP_PowerPlantDataToSave, "currentLvl_ExpandV2"},
    {"power_plant", Keys::PP_PowerPlantDataToSave, "productionUsingExpand"},
    {"power_plant", Keys::PP_PowerPlantDataToSave, "productionUsingRV"},
    {"power_plant", Keys::PP_PowerPlantDataToSave, "productionFromRewards"},
    {"power_plant", Keys::PP_PowerPlantDataToSave, "totalPowerProdBySubscription"},
    {"municipality", Keys::HumanDataToSave, "humanCount", "cleanersGivenForAdverts"},
    {"municipality", Keys::HumanDataToSave, "extraCleanerSpeed"},
    {"municipality", Keys::HumanDataToSave, "droneCount"},
    {"municipality", Keys::HumanDataToSave, "dronesGivenForAdverts"},
    {"municipality", Keys::HumanDataToSave, "helicopterCount"},
    {"municipality", Keys::HumanDataToSave, "helicoptersGivenForAdverts"},
    {"municipality", Keys::HumanDataToSave, "helicopterExtraSpeed"},
    {"water_municipality", Keys::WaterMunicipality, "currentLvl_HydroCleanerHire_With_Gem"},
    {"truck_depot", Keys::Drone, "truckCurrentQuantity"},
    {"truck_depot", Keys::heli, "truckCurrentQuantity"},
    {"truck_depot", Keys::heli, "hireHeliUsingRVPermenant"},
    {"truck_depot", Keys::TruckData1, "truckCurrentQuantity", "hiredWithoutCash"},
    {"truck_depot", Keys::TruckData2, "truckCurrentQuantity", "hiredWithoutCash"},
    {"truck_depot", Keys::TruckData3, "truckCurrentQuantity", "hiredWithoutCash"},
    {"truck_depot", Keys::TruckData4, "truckCurrentQuantity", "hiredWithoutCash"},
};

static void KeepWhatWasPaidFor(const std::function<void()>& end) {
  std::array<Json, std::size(paidFor)> before;
  std::ranges::transform(paidFor, before.begin(), [](const Kept& one) { return one.Number(one.paidFor); });
  end();
  for (size_t i = 0; i < before.size(); ++i) {
    // What the new town begins with may be more: then it keeps that.
    if (before[i].to_number<double>() > paidFor[i].Number(paidFor[i].member).to_number<double>())
      paidFor[i].Set(before[i]);
  }
}

// Whatever can be raised begins anew, wherever its level is stored.
static void EndLevels() {
  const auto end = [](const std::string& scope, const std::string& key) {
    if (!key.empty() && !Keys::OutlivesChapters(key)) AppStatic::DataSystem().DeleteKey(scope, key);
  };
  for (const UpgradeLine* line : Global_Data_Provider::Get().GetProperties())
    end(line->GetBuilding().scope, line->GetRules().key);
  for (const auto& [scope, key] : *App::keptRecords) end(scope, key);
}

void ChapterSwitch::AllOrNothing(const std::function<void()>& change) {
  const std::string before = AppStatic::DataSystem().CaptureCurrentState();
  try {
    change();
  } catch (...) {
    LogFailure(nullptr, "turning to the next chapter");
    AppStatic::DataSystem().ReplaceSystemByJson(before);
  }
}

void ChapterSwitch::Run() {
  const int left = PrestigeHandler::CurrentPrestigeLevel();
  const int next = std::min(left + 1, PrestigeHandler::PRESTIGE_MAX_LEVEL);
  CountMissions();
  if (left < 2) {
    EndMissions();
    PrestigeHandler::SetReadyToPrestige(false);
    PrestigeHandler::SetCurrentPrestigeLevel(next);
    FTUE_Handler::CompleteAllFTUE();
    ClearPiles();
    return;
  }
  KeepWhatWasPaidFor([&] {
    Keys::Delete_Prestige_Wise_OldTown_Data(PrestigeHandler::PrestigeData(left).earningMulti_Town.lastTrashPileId);
    Keys::DeleteAllPlayerPrefs();
    EndLevels();
    Keys::DeleteTrashPileTruckData();
    EndMissions();
    PrestigeHandler::SetCurrentPrestigeLevel(next);
    SetPlayerPrefs();
  });
  GiveStartingMoney();
}
