#include "ui/PlantRow.h"

#include "ui/BuildingPanel.h"
#include "ui/TownBuilding.h"
#include "ui/UIHandler.h"

BuildingPanel* NeighbourPlant(StageType from, bool toTheRight) {
  static constexpr std::pair<StageType, const char*> row[] = {
      {StageType::Municipality, "MunicipalityUpgradePanel"}, {StageType::DumpYard, "DumpyardUpgradePanel"},
      {StageType::Incinerator, "IncineratorUpgradePanel"},   {StageType::Separation, "SeparationUpgradePanel"},
      {StageType::Recycling, "RecycleUpgradePanel"},         {StageType::Composter, "ComposterUIScreen"},
      {StageType::PowerPlant, "PowerPlantUpgradePanel"}};
  const int count = int(std::size(row)), step = toTheRight ? 1 : -1;
  int place = 0;
  while (row[place].first != from) ++place;
  for (place += step; place >= 0 && place < count; place += step) {
    const Ref<TownBuilding> plant = TownBuilding::Of(row[place].first);
    if (!plant || (plant->lock && plant->lock->lockedObject)) continue;
    return dynamic_cast<BuildingPanel*>(UIHandler::Instance()->GetScreenController().Find(row[place].second).Get());
  }
  return nullptr;
}
