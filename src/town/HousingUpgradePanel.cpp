#include "town/HousingUpgradePanel.h"

#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "town/View_IndiHousing.h"
#include "ui/ParticleHandler.h"

static constexpr int gemsForBatches = 1;

Ref<IndiHousingData> HousingUpgradePanel::House() const { return Controller_Housing::Instance()->GetHousingData(houseId); }

int HousingUpgradePanel::NextHouse(int step) const {
  for (int id = houseId + step; id >= 0 && id < TownMap::plotCount; id += step) {
    if (Controller_Housing::Instance()->GetHousingData(id)->isStartedTrashGeneration) return id;
  }
  return -1;
}

void HousingUpgradePanel::Fill() {
  SetHeaderColor(Theme::Get("orange"));
  earning = AddRow(House()->currentData.earning, "earning", Tr("Housing", "earning"));
  earning->ShowReward("gem");
  earning->onBought.Add(this, &HousingUpgradePanel::RewardMilestone);
  generation = AddRow(House()->currentData.trashGeneration, "clock", Tr("Housing", "generation"));
}

void HousingUpgradePanel::RewardMilestone() {
  if (!House()->currentData.earning.IsAtMilestone()) return;
  DataStructure::Instance()->UpdateGems(gemsForBatches, false);
  ParticleHandler::PlayGemsCollectparticle(earning);
}

void HousingUpgradePanel::SetHouseData(int wanted) {
  if (wanted >= 0) houseId = wanted;
  // The one shown last may have been on a plot that isn't cleared.
  if (!House()->isStartedTrashGeneration) houseId = std::max(0, NextHouse(1));
  if (!panel) return;
  earning->SetLine(House()->currentData.earning);
  generation->SetLine(House()->currentData.trashGeneration);
  if (IsScreenVisible()) RefreshAll();
}

void HousingUpgradePanel::Refresh() {
  const HousingCurrentData& data = House()->currentData;
  generation->ShowModel(fmt::format("bin{}", data.BinSize()));
  SetTitle(data.BaseData()._name, Tr("Housing", "bin", data.currentTrash, data.BinCapacity()));
}

void HousingUpgradePanel::FocusOnBuilding() { Controller_Housing::Instance()->GetHousingView(houseId)->FocusOnThisArea(); }
void HousingUpgradePanel::OnClosed() { Controller_Housing::Instance()->GetHousingView(houseId)->worldButton->DisableBriefly(); }

void HousingUpgradePanel::Go(bool toTheRight) {
  SetHouseData(NextHouse(toTheRight ? 1 : -1));
  FocusOnBuilding();
}
