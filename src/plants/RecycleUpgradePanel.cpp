#include "plants/RecycleUpgradePanel.h"

#include "engine/Texts.h"
#include "plants/Data_Recycling.h"

void RecycleUpgradePanel::Fill() {
  SetHeaderColor(Theme::Get("green"));
  ShowPicture("recycling_plant");
  CurrentIncineratorData& data = Data_Recycling::Instance()->currentSepa_data;
  AddRow(data.processing, "recycle", {"recycling", "processing"});
  AddRow(data.earning, "earning", {"recycling", "earning"});
  AddRow(data.truckSpeed, "speed", {"recycling", "speed"})->ShowModel("truck_recycling");
}

Ref<TownBuilding> RecycleUpgradePanel::Home() const { return Data_Recycling::Instance(); }
