/*
 * Gives the names of scopes as compile-time texts, with no state and nothing to call. Most
 * constants are spelled like their text; AIChipFactoryScope, DefaultScope and PersistentScope are
 * not. They are plain pointers, so compare them as strings: == between two of them compares
 * addresses, not letters.
 */
#pragma once

// The names of the store's scopes, for those who name one instead of using its own class.
struct ScopeConstants {
  // The text counts, not the constant's name. ScopeFiles puts a scope of this name into a file
  // ending in "_farm_land.json"; with another text here, that file would no longer belong to the
  // name.
  static constexpr const char* farm_land = "farm_land";
  static constexpr const char* farm_warehouse = "farm_warehouse";
  static constexpr const char* ftue_common = "ftue_common";
  static constexpr const char* ftue = "ftue";
  static constexpr const char* global = "global";
  static constexpr const char* incinerator = "incinerator";
  static constexpr const char* mayor_office = "mayor_office";
  static constexpr const char* mission = "mission";
  static constexpr const char* monument = "monument";
  static constexpr const char* moonstone = "moonstone";
  static constexpr const char* municipality = "municipality";
  static constexpr const char* new_town_building = "new_town_building";
  static constexpr const char* cargo_station = "cargo_station";
  static constexpr const char* chase = "chase";
  static constexpr const char* composter = "composter";
  static constexpr const char* conversion_factory = "conversion_factory";
  static constexpr const char* currency = "currency";
  static constexpr const char* dumpyard = "dumpyard";
  static constexpr const char* farmer_market = "farmer_market";
  static constexpr const char* farm_hub = "farm_hub";
  static constexpr const char* water_municipality = "water_municipality";
  static constexpr const char* truck_depot = "truck_depot";
  // A text with p4_ is a name of its own: p4_dumpyard and dumpyard, for example, are two scopes.
  static constexpr const char* p4_trash_hub_2 = "p4_trash_hub_2";
  static constexpr const char* trash_hub = "trash_hub";
  static constexpr const char* p4_ware_house = "p4_ware_house";
  static constexpr const char* toll_both = "toll_both";
  static constexpr const char* solar_farm = "solar_farm";
  static constexpr const char* solar_panel = "solar_panel";
  static constexpr const char* setting = "setting";
  static constexpr const char* recycling_warehouse = "recycling_warehouse";
  static constexpr const char* separation = "separation";
  static constexpr const char* recyclery = "recyclery";
  static constexpr const char* recycling = "recycling";
  static constexpr const char* power_plant = "power_plant";
  static constexpr const char* persistent = "persistent";
  static constexpr const char* population = "population";
  static constexpr const char* p4_new_town_building = "p4_new_town_building";
  static constexpr const char* p4_dumpyard = "p4_dumpyard";
  static constexpr const char* old_town = "old_town";
  static constexpr const char* analytics_data = "analytics_data";
  static constexpr const char* AIChipFactoryScope = "ai_chip_factory";
  // Both point to the text of persistent, so three constants name one scope and a change there
  // reaches all three. persistent has to be declared before this line.
  static constexpr const char *DefaultScope = persistent, *PersistentScope = persistent;
};
