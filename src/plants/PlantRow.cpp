#include "plants/PlantRow.h"

#include "core/App.h"
#include "farm/ComposterUIScreen.h"
#include "municipality/MunicipalityUpgradePanel.h"
#include "plants/IncineratorUpgradePanel.h"
#include "plants/PowerPlantUpgradePanel.h"
#include "plants/RecycleUpgradePanel.h"
#include "plants/SeparationUpgradePanel.h"
#include "town/DumpyardUpgradePanel.h"
#include "ui/TownBuilding.h"

template <class T>
static BuildingPanel* Panel() {
  return App::GetModule<T>().Get();
}

BuildingPanel* NeighbourPlant(StageType from, bool toTheRight) {
  static constexpr std::pair<StageType, BuildingPanel* (*)()> row[] = {
      {StageType::Municipality, Panel<MunicipalityUpgradePanel>},
      {StageType::DumpYard, Panel<DumpyardUpgradePanel>},
      {StageType::Incinerator, Panel<IncineratorUpgradePanel>},
      {StageType::Separation, Panel<SeparationUpgradePanel>},
      {StageType::Recycling, Panel<RecycleUpgradePanel>},
      {StageType::Composter, Panel<ComposterUIScreen>},
      {StageType::PowerPlant, Panel<PowerPlantUpgradePanel>}};
  const int count = int(std::size(row)), step = toTheRight ? 1 : -1;
  int place = 0;
  while (row[place].first != from) ++place;
  for (place += step; place >= 0 && place < count; place += step) {
    const Ref<TownBuilding> plant = TownBuilding::Of(row[place].first);
    if (plant && !(plant->lock && plant->lock->lockedObject)) return row[place].second();
  }
  return nullptr;
}
