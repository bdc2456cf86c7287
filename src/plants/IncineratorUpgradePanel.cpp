#include "plants/IncineratorUpgradePanel.h"

#include "engine/Texts.h"
#include "plants/Data_incinerator.h"
#include "town/DumpyardUpgradePanel.h"

void IncineratorUpgradePanel::Fill() {
  SetHeaderColor(Theme::Get("red"));
  CurrentIncineratorData& data = Data_incinerator::Instance()->currentIncin_data;
  AddRow(data.processing, "flame", Tr("incinerator", "processing"));
  AddRow(data.earning, "earning", Tr("incinerator", "earning"));
  AddRow(data.truckSpeed, "speed", Tr("incinerator", "speed"));
  AddRow(data.truckCapacity, "capacity", Tr("incinerator", "capacity"));
  AddRow(data.hire, "truck", Tr("incinerator", "hire"));
}

void IncineratorUpgradePanel::Refresh() {
  SetTitle(Tr("incinerator", "title"), Tr("common", "level", Data_incinerator::Instance()->currentIncin_data.processing.Level()));
}

void IncineratorUpgradePanel::FocusOnBuilding() { Data_incinerator::Instance()->FocusOnIncinerator(); }
void IncineratorUpgradePanel::OnClosed() { Data_incinerator::Instance()->worldButton->DisableBriefly(); }

BuildingPanel* IncineratorUpgradePanel::Neighbour(bool toTheRight) {
  return toTheRight ? nullptr : object->Parent()->FindBelow<DumpyardUpgradePanel>().Get();
}
