/*
 * Gives typed access to the entries of one data store that is divided into named scopes. A macro
 * builds a struct for each scope; its static functions put the scope's name before the key and
 * pass the call on to AppStatic::DataSystem(), so the structs hold no state of their own.
 * PersistentExtension builds on the struct for "persistent" and adds fixed keys, key prefixes and
 * types for the player's data. A value has to be read by the counterpart of the function that
 * wrote it, since objects, flags and plain values are stored in different forms.
 */
#pragma once

#include "engine/Time.h"
#include "save/AppStatic.h"

// Each area of the game has a scope of its own in the store, and a class that reaches it:
//   DumpYardExtension::GetDumpYardValue<float>("TotalDumpCollected", 0)
// Objects are stored as the text of their JSON; flags as 1 and 0.
#define SCOPE_EXTENSION(Name, scope, Infix, FlagInfix)                                                           \
  struct Name {                                                                                                  \
    static constexpr const char* ScopeName = scope;                                                              \
    template <class T>                                                                                           \
    static void Set##Infix##Value(std::string_view key, const T& value) {                                        \
      AppStatic::DataSystem().SetValue(ScopeName, key, value);                                                   \
    }                                                                                                            \
    template <class T>                                                                                           \
    static T Get##Infix##Value(std::string_view key, T fallback = {}) {                                          \
      return AppStatic::DataSystem().GetValue<T>(ScopeName, key, std::move(fallback));                           \
    }                                                                                                            \
    template <class T>                                                                                           \
    static void Set##Infix##Object(std::string_view key, const T& value) {                                       \
      AppStatic::DataSystem().SetObject(ScopeName, key, value);                                                  \
    }                                                                                                            \
    template <class T>                                                                                           \
    static T Get##Infix##Object(std::string_view key, T fallback = {}) {                                         \
      return AppStatic::DataSystem().GetObject(ScopeName, key, std::move(fallback));                             \
    }                                                                                                            \
    static bool Has##Infix##Key(std::string_view key) { return AppStatic::DataSystem().HasKey(ScopeName, key); } \
    static void Delete##Infix##Key(std::string_view key) { AppStatic::DataSystem().DeleteKey(ScopeName, key); }  \
    static bool GetBoolFromInt##FlagInfix(std::string_view key, bool fallback = false) {                         \
      return AppStatic::DataSystem().GetValue<int>(ScopeName, key, fallback) == 1;                               \
    }                                                                                                            \
    static void SetIntFromBool##FlagInfix(std::string_view key, bool flag) {                                     \
      AppStatic::DataSystem().SetValue(ScopeName, key, int(flag));                                               \
    }                                                                                                            \
  };

// The third argument goes into the names of the functions and the fourth into those for flags:
// this line makes SetAIChiFactoryValue and GetBoolFromIntAIChiFactory. Where both are left out, as
// for AnalyticsExtension, the names are plain SetValue, HasKey and GetBoolFromInt.
// P4TrashHub2Extension has two different ones, GetP4TrashHub2Value but GetBoolFromIntTrashHub2.
// The quoted text is the scope's name in the store; with another text the struct would no longer
// reach what players have saved under the old one.
SCOPE_EXTENSION(AIChipFactoryExtension, "ai_chip_factory", AIChiFactory, AIChiFactory)
SCOPE_EXTENSION(AnalyticsExtension, "analytics_data", , )
SCOPE_EXTENSION(CargoStationExtension, "cargo_station", CargoStation, CargoStation)
SCOPE_EXTENSION(ChaseExtension, "chase", Chase, Chase)
SCOPE_EXTENSION(ComposterExtension, "composter", Composter, Composter)
SCOPE_EXTENSION(ConversionExtension, "conversion_factory", ConversionFactory, ConversionFactory)
SCOPE_EXTENSION(CurrencyExtension, "currency", Currency, Currency)
SCOPE_EXTENSION(DumpYardExtension, "dumpyard", DumpYard, DumpYard)
SCOPE_EXTENSION(FarmHubExtension, "farm_hub", FarmHub, FarmHub)
SCOPE_EXTENSION(FarmLandExtension, "farm_land", FarmLand, FarmLand)
SCOPE_EXTENSION(FarmWarehouseExtension, "farm_warehouse", FarmWarehouse, FarmWarehouse)
SCOPE_EXTENSION(FarmerMarketExtension, "farmer_market", FarmerMarket, FarmerMarket)
SCOPE_EXTENSION(FtueCommonExtension, "ftue_common", FtueCommon, FtueCommon)
SCOPE_EXTENSION(FtueFlowExtension, "ftue", FtueFlow, FtueFlow)
SCOPE_EXTENSION(GlobalExtension, "global", Global, Global)
SCOPE_EXTENSION(IncineratorExtension, "incinerator", Incinerator, Incinerator)
SCOPE_EXTENSION(MayorOfficeExtension, "mayor_office", MayorOffice, MayorOffice)
SCOPE_EXTENSION(MissionExtension, "mission", Mission, Mission)
SCOPE_EXTENSION(MonumentExtension, "monument", Monument, Monument)
SCOPE_EXTENSION(MoonStoneExtension, "moonstone", Moonstone, Moonstone)
SCOPE_EXTENSION(MunicipalityExtension, "municipality", Municipality, Municipality)
SCOPE_EXTENSION(NewTownBuildingExtension, "new_town_building", NewTownBuilding, NewTownBuilding)
SCOPE_EXTENSION(OldTownExtension, "old_town", OldTown, OldTown)
SCOPE_EXTENSION(P4DumpyardExtension, "p4_dumpyard", P4DumpYard, P4DumpYard)
SCOPE_EXTENSION(P4NewTownBuildingExtension, "p4_new_town_building", P4NewTownBuilding, P4NewTownBuilding)
SCOPE_EXTENSION(P4TrashHub2Extension, "p4_trash_hub_2", P4TrashHub2, TrashHub2)
SCOPE_EXTENSION(P4WareHouseExtension, "p4_ware_house", P4WareHouse, P4WareHouse)
SCOPE_EXTENSION(PopulationExtension, "population", Population, Population)
SCOPE_EXTENSION(PowerPlantExtension, "power_plant", PowerPlant, PowerPlant)
SCOPE_EXTENSION(RecycleryExtension, "recyclery", Recyclery, Recyclery)
SCOPE_EXTENSION(RecyclingExtension, "recycling", Recycling, Recycling)
SCOPE_EXTENSION(RecyclingWareHouseExtension, "recycling_warehouse", RecyclingWareHouse, RecyclingWareHouse)
SCOPE_EXTENSION(SeparationExtension, "separation", Separation, Separation)
SCOPE_EXTENSION(SettingExtension, "setting", Setting, Setting)
SCOPE_EXTENSION(SolarFarmExtension, "solar_farm", SolarFarm, SolarFarm)
SCOPE_EXTENSION(SolarPanelExtension, "solar_panel", SolarPanel, SolarPanel)
SCOPE_EXTENSION(TollBothExtension, "toll_both", TollBoth, TollBoth)
SCOPE_EXTENSION(TrashHubExtension, "trash_hub", TrashHub, TrashHub)
SCOPE_EXTENSION(TruckDepotExtension, "truck_depot", TruckDepot, TruckDepot)
SCOPE_EXTENSION(WaterMunicipalityExtension, "water_municipality", WaterMunicipality, WaterMunicipality)
// The scope for what has none of its own. PersistentExtension adds more to it.
SCOPE_EXTENSION(PersistentScope, "persistent", Persistent, Persistent)

// Also keeps whole records under the names of their modules, and what is known of the player.
struct PersistentExtension : PersistentScope {
  // The key shares the scope with the player's entries below, so a module under the name
  // "playerLevel" would write over the level.
  template <class T>
  static void SetModuleData(std::string_view key, const T& value) {
    SetPersistentObject(key, value);
  }
  // A key that isn't there gives a T{}, which a caller can't tell from a stored record with
  // default values. Use GetModuleDataWithException where that matters.
  template <class T>
  static T GetModuleData(std::string_view key) {
    return GetPersistentObject<T>(key);
  }
  // Reads the stored text and parses it here instead of going through GetPersistentObject, so that
  // no fallback can take the place of a record. The entry must be JSON text, as SetModuleData
  // stores it.
  template <class T>
  static T GetModuleDataWithException(std::string_view key) {
    // Has to come before the read: GetPersistentValue answers a missing key with its fallback and
    // not with an error.
    if (!HasPersistentKey(key)) throw std::out_of_range("Key not found : " + std::string(key));
    T value{};
    FromJson(value, ParseJson(GetPersistentValue<std::string>(key), key), std::string(key));
    return value;
  }

  static void SetPlayerLevel(int level) { SetPersistentValue("playerLevel", level); }
  // The fallback makes a player without a stored level start at 1, and it also sets the type that
  // is read, int.
  static int GetPlayerLevel() { return GetPersistentValue("playerLevel", 1); }
  static void SetPlayerExperience(int64_t experience) { SetPersistentValue("playerExperience", experience); }
  // Without a fallback to take the type from, it has to be named; it must stay the 64-bit type
  // that SetPlayerExperience writes. Nothing stored reads as 0.
  static int64_t GetPlayerExperience() { return GetPersistentValue<int64_t>("playerExperience"); }
  // Each type has an entry of its own: "gold" is kept as "currency_gold". These balances lie in
  // the scope "persistent", apart from what CurrencyExtension keeps in the scope "currency".
  static void SetCurrency(const std::string& type, int64_t amount) { SetPersistentValue("currency_" + type, amount); }
  static int64_t GetCurrency(const std::string& type) { return GetPersistentValue<int64_t>("currency_" + type); }
  // A read followed by a write; a type that was never stored counts from 0. A negative amount
  // lowers the balance, which is how SpendCurrency takes the price, and there is no lower limit
  // here: the check for enough is in SpendCurrency.
  static void AddCurrency(const std::string& type, int64_t amount) { SetCurrency(type, GetCurrency(type) + amount); }
  // False, and nothing is spent, when there isn't enough.
  static bool SpendCurrency(const std::string& type, int64_t amount) {
    // The whole balance may be spent: with 50 in store a price of 50 goes through and leaves 0,
    // while 51 is refused before anything is written.
    if (GetCurrency(type) < amount) return false;
    AddCurrency(type, -amount);
    return true;
  }
  // Replaces the stored total. The caller adds up the seconds.
  static void SetTotalPlayTime(double seconds) { SetPersistentValue("totalPlayTime", seconds); }
  static double GetTotalPlayTime() { return GetPersistentValue<double>("totalPlayTime"); }
  // The given score replaces the stored one even when it is lower; a caller that wants to keep the
  // best compares with GetHighScore first.
  static void SetHighScore(const std::string& category, int64_t score) {
    SetPersistentValue("highScore_" + category, score);
  }
  static int64_t GetHighScore(const std::string& category) {
    return GetPersistentValue<int64_t>("highScore_" + category);
  }
  // Stored as a bool and not as the 1 or 0 of SetIntFromBoolPersistent, so it is to be read with
  // IsUnlocked and not with GetBoolFromIntPersistent.
  static void SetUnlockStatus(const std::string& id, bool isUnlocked) {
    SetPersistentValue("unlock_" + id, isUnlocked);
  }
  static bool IsUnlocked(const std::string& id) { return GetPersistentValue<bool>("unlock_" + id); }
  // Sets bit 62 on top of the ticks. They must stay below 2^62, or the mark would mix with the
  // date and GetFirstPlayDate couldn't part them again.
  static void SetFirstPlayDate(DateTime date) { SetPersistentValue("firstPlayDate", ToTicks(date) | utcMark); }
  static DateTime GetFirstPlayDate() {
    // utcMark - 1 has the bits 0 to 61 set, so the mask takes off the mark and the bit above it:
    // 2^62 + 1000 becomes 1000. Without a stored date the fallback is the present time, which
    // carries no mark and passes through the mask unchanged. It isn't stored, so later calls give
    // a later time until SetFirstPlayDate has been called.
    return FromTicks(GetPersistentValue("firstPlayDate", ToTicks(Time::Utc())) & (utcMark - 1));
  }

 private:
  // The upper bits of a stored date tell its zone.
  static constexpr int64_t utcMark = int64_t(1) << 62;
};
