#include "town/DumpyardUpgradePanel.h"

#include "engine/Texts.h"
#include "plants/Data_incinerator.h"
#include "plants/IncineratorUpgradePanel.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"

void DumpyardUpgradePanel::Fill() {
  CurrentDumpyardData& data = Data_DumpYard::Instance()->currentDumpyardData;
  AddRow(data.capacity, "capacity", Tr("dumpyard", "capacity"));
  AddRow(data.earning, "earning", Tr("dumpyard", "earning"));
  AddRow(data.expand, "plus", Tr("dumpyard", "expand"));
}

void DumpyardUpgradePanel::Refresh() {
  SetTitle(Tr("dumpyard", "title"), Tr("dumpyard", "stock", DumpYard::Instance()->totalDumpCollected,
                                       Data_DumpYard::Instance()->currentDumpyardData.GetFinalCapacityOfManager()));
}

void DumpyardUpgradePanel::FocusOnBuilding() { Data_DumpYard::Instance()->FocusOnDumpYard(); }
void DumpyardUpgradePanel::OnClosed() { Data_DumpYard::Instance()->worldButton->DisableBriefly(); }

BuildingPanel* DumpyardUpgradePanel::Neighbour(bool toTheRight) {
  if (!toTheRight || !Data_incinerator::Instance()->IsUnlocked()) return nullptr;
  return object->Parent()->FindBelow<IncineratorUpgradePanel>().Get();
}
