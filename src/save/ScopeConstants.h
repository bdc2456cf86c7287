/*
 * Gives the names of scopes as string constants, most of them made by a macro from their own
 * identifiers; the last few are aliases or spelled out.
 */
#pragma once

// The names of the store's scopes, for those who name one instead of using its own class.
struct ScopeConstants {
// The text comes from the identifier: SCOPE(old_town) yields "old_town". Renaming a constant
// therefore also changes which scope it names.
#define SCOPE(name) static constexpr const char* name = #name;
  SCOPE(farm_land)
  SCOPE(farm_warehouse)
  SCOPE(ftue_common) SCOPE(ftue) SCOPE(global) SCOPE(incinerator) SCOPE(mayor_office) SCOPE(mission) SCOPE(monument)
      SCOPE(moonstone) SCOPE(municipality) SCOPE(new_town_building) SCOPE(cargo_station) SCOPE(chase) SCOPE(composter)
          SCOPE(conversion_factory) SCOPE(currency) SCOPE(dumpyard) SCOPE(farmer_market) SCOPE(farm_hub)
              SCOPE(water_municipality) SCOPE(truck_depot) SCOPE(p4_trash_hub_2) SCOPE(trash_hub) SCOPE(p4_ware_house)
                  SCOPE(toll_both) SCOPE(solar_farm) SCOPE(solar_panel) SCOPE(setting) SCOPE(recycling_warehouse)
                      SCOPE(separation) SCOPE(recyclery) SCOPE(recycling) SCOPE(power_plant) SCOPE(persistent)
                          SCOPE(population) SCOPE(p4_new_town_building) SCOPE(p4_dumpyard) SCOPE(old_town)
                              SCOPE(analytics_data)
#undef SCOPE
                                  static constexpr const char* DefaultScope = persistent,
                                                               *PersistentScope = persistent;
  // Written out because the text differs from the constant's name, which SCOPE can't express.
  static constexpr const char* AIChipFactoryScope = "ai_chip_factory";
};
