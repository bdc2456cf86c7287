#include "newtown/NewTownHouseData.h"

#include "core/MissionEventHandler.h"
#include "engine/InEnglish.h"
#include "engine/Texts.h"
#include "save/ScopeExtensions.h"

// The house's name in reports, which are in English.
static std::string NameOf(P4_NewTownBuildingEnum house) {
  const InEnglish english;
  return Tr("missions", EnumName(house));
}

void CurrentData_NewTownBuilding::InitializeData(const NewTownBuildingBaseData& tuning) {
  const P4_NewTownBuildingEnum house = tuning.Id;
  const std::string name = NameOf(house);
  const UpgradeLine::Building building{P4NewTownBuildingExtension::ScopeName, GameCurrencyChangeId::P4_Building, name,
                                       "NewTownBuildingScreen"};
  TrashGeneration.SetUp(building, {.value = tuning.baseTrashGeneration,
                                   .price = tuning.baseUpgradeCost_TrashGeneration,
                                   .cap = tuning.MAX_LEVEL_TRASH_GENERATION,
                                   .pattern = "0.0",
                                   .id = EnumName(house) + "_TrashGeneration_data_provider",
                                   .propertyTitle = "Upgrade " + name,
                                   .report = [house](int level) {
                                     MissionEventHandler::Instance()->TriggerNewTownBuildingsTrashGenerationUpdate(
                                         house, level);
                                   }});
  population.SetUp(building, {.value = tuning.basePopulation,
                              .price = tuning.baseUpgradeCost_Population,
                              .cap = tuning.MAX_LEVEL_POPULATION,
                              .pattern = "#,0",
                              .id = EnumName(house) + "_Population_data_provider",
                              // Reports have always called this line so, though it's about people.
                              .propertyTitle = "Upgrade Trash Bin",
                              .report = [house](int level) {
                                MissionEventHandler::Instance()->TriggerNewTownBuildingsPopulationUpdate(house, level);
                              }});
}
