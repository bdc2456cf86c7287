#include "plants/IncineratorUpgradePanel.h"

#include "core/GameChapter.h"
#include "engine/Texts.h"
#include "plants/Data_incinerator.h"
#include "plants/PowerPlantHandler.h"
#include "widgets/InfoTabs.h"
#include "widgets/SpendButton.h"
#include "widgets/TownPicture.h"

CurrentIncineratorData& IncineratorUpgradePanel::Data() const {
  return Data_incinerator::Instance()->currentIncin_data;
}
int IncineratorUpgradePanel::TruckCount() const { return Data_incinerator::Instance()->GetTotalTruckTogenerate(); }
LentTruck& IncineratorUpgradePanel::Loan() const { return Data_incinerator::Instance()->lentTruck; }
Ref<Fleet> IncineratorUpgradePanel::Trucks() const { return Data_incinerator::Instance()->fleet; }
// Trucks can only be hired in the first chapter: later the separation plant feeds the fire.
bool IncineratorUpgradePanel::IsHiring() const { return GameChapter::CurrentPrestigeLevel() == 0; }

void IncineratorUpgradePanel::Fill() {
  FillPages({.texts = "incinerator",
             .color = "red",
             .picture = "incinerator",
             .workIcon = "flame",
             .truckModel = "truck_incinerator",
             .hireEvent = "Gem_Add_Incintruck",
             .loanEvent = "RV_Addtruck_Incin",
             .earning = IsHiring() ? "earning" : "earning_boxes"});
  processing->AnswerTo("incinerator_upgrade_tutorial_button_action");
  stock->SetShown(IsHiring());
  capacity->SetShown(IsHiring());
  // The picture makes the page of the trucks as tall as the other one.
  if (!IsHiring()) tabs->panel_Tab_2->Create<TownPicture>("truck_incinerator", 172.0f);
  rows = tabs->panel_Tab_1;
  AddNextStep("bolt", "power_plant", PowerPlantHandler::Instance());
  if (IsHiring()) capacity->OfferGems(Data_incinerator::Instance()->gemCostForTruckCapacityUpgrade);
  capacity->gemButton->SetAnalyticsEvent("Gem_Incin_Truckcap");
}

Ref<TownBuilding> IncineratorUpgradePanel::Home() const { return Data_incinerator::Instance(); }
