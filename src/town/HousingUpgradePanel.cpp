#include "town/HousingUpgradePanel.h"

#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "town/View_IndiHousing.h"
#include "ui/ParticleHandler.h"
#include "ui/UIHandler.h"

static constexpr int gemsForBatches = 1;

Ref<IndiHousingData> HousingUpgradePanel::House() const {
  return Controller_Housing::Instance()->GetHousingData(houseId);
}

int HousingUpgradePanel::NextHouse(int step) const {
  for (int id = houseId + step; id >= 0 && id < TownMap::plotCount; id += step) {
    if (Controller_Housing::Instance()->GetHousingData(id)->isStartedTrashGeneration) return id;
  }
  return -1;
}

void HousingUpgradePanel::Fill() {
  SetHeaderColor(Theme::Get("orange"));
  earning = AddRow(House()->currentData.earning, "earning", {"Housing", "earning"});
  earning->AnswerTo("house_upgrade_tutorial_button_action");
  earning->ShowReward("gem");
  earning->onBought.Add(this, &HousingUpgradePanel::RewardMilestone);
  generation = AddRow(House()->currentData.trashGeneration, "clock", {"Housing", "generation"});
  generation->describe = [this] { return DescribeTrash(); };
}

// How much comes in a minute says more than how long a ton takes.
std::string HousingUpgradePanel::DescribeTrash() const {
  const UpgradeLine& line = House()->currentData.trashGeneration;
  const float now = 60 / line.Amount(), next = 60 / line.ValueAt(line.Level() + 1).GetFloat();
  const std::string text = Tr("Housing", "generation_value", now);
  return line.IsAtMaximum() ? text : text + "  <color=green>+" + Format(next - now, "0.00") + "</color>";
}

void HousingUpgradePanel::RewardMilestone() {
  if (!House()->currentData.earning.IsAtMilestone()) return;
  DataStructure::Instance()->UpdateGems(gemsForBatches, false);
  ParticleHandler::PlayGemsCollectparticle(earning->reward);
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
  ShowPicture(Controller_Housing::Instance()->GetHousingView(houseId)->ModelName());
  generation->ShowModel(fmt::format("bin{}", data.BinSize()));
  SetTitle(data.BaseData()._name, Tr("Housing", "bin", data.currentTrash, data.BinCapacity()));
}

void HousingUpgradePanel::FocusOnBuilding() {
  Controller_Housing::Instance()->GetHousingView(houseId)->FocusOnThisArea();
}
Ref<WorldButton> HousingUpgradePanel::Building() const {
  return Controller_Housing::Instance()->GetHousingView(houseId)->worldButton;
}

void HousingUpgradePanel::TurnTo(const UpgradeLine& line) {
  for (const Ref<IndiHousingData>& house : Controller_Housing::Instance()->listHousingData) {
    if (&line != &house->currentData.earning && &line != &house->currentData.trashGeneration) continue;
    SetHouseData(house->uniqueId);
    FocusOnBuilding();
  }
}

void HousingUpgradePanel::Go(bool toTheRight) {
  const TownBuildingType before{houseId}, next{NextHouse(toTheRight ? 1 : -1)};
  SetHouseData(int(next));
  UIHandler::Instance()->GetScreenController().OnScreenStateChanged(
      Ref<IGameScreen>(Id()), {.change = fmt::format("{} ==> {}", EnumName(before), EnumName(next))});
  FocusOnBuilding();
}
