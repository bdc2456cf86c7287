#include "plants/SeparationUpgradePanel.h"

#include "plants/Data_Separation.h"
#include "plants/SeparationTruckHandler.h"

CurrentIncineratorData& SeparationUpgradePanel::Data() const { return Data_Separation::Instance()->currentSepa_data; }
int SeparationUpgradePanel::TruckCount() const { return Data_Separation::Instance()->GetTotalTruckTogenerate(); }
LentTruck& SeparationUpgradePanel::Loan() const { return Data_Separation::Instance()->lentTruck; }
Ref<Fleet> SeparationUpgradePanel::Trucks() const { return SeparationTruckHandler::Instance()->fleet; }
Ref<TownBuilding> SeparationUpgradePanel::Home() const { return Data_Separation::Instance(); }

void SeparationUpgradePanel::Fill() {
  FillPages({.texts = "separation",
             .color = "blue",
             .picture = "separation_plant",
             .workIcon = "conveyor",
             .truckModel = "truck_separation",
             .hireEvent = "Gem_Add_SeparTruck",
             .loanEvent = "RV_Addtruck_Sepa"});
}
