#include "water/WaterMunicipalityView.h"

#include "engine/Texts.h"
#include "water/WaterMunicipalityLogicController.h"
#include "water/WaterMunicipalityProgressBar.h"
#include "widgets/SpendButton.h"

static CurrentWaterMunicipalityData& Data() {
  return WaterMunicipalityLogicController::Instance()->currentWaterMunicipalityData;
}

void WaterMunicipalityView::Fill() {
  SetHeaderColor(Theme::Get("blue"));
  ShowPicture("water_municipality");
  rows->Create<WaterMunicipalityProgressBar>();
  hire = AddRow(Data().hire, "boat", {"water_municipality", "hire"});
  hire->ShowModel("boat");
  hire->gemButton->SetAnalyticsEvent("Gem_HydroCleanerHire");
  hire->gemButton->onSuccess.Add(this, [this] {
    Data().Increase_OnHireHydro_With_Gem();
    RefreshAll();
  });
  AddRow(Data().speed, "speed", {"water_municipality", "speed"});
  AddRow(Data().earning, "earning", {"water_municipality", "earning"});
}

void WaterMunicipalityView::Refresh() {
  SetTitle(Tr("water_municipality", "title"));
  hire->OfferGems(Data().GetCurrentGemForHire_HydroCleaner());
}

Ref<TownBuilding> WaterMunicipalityView::Home() const { return WaterMunicipalityLogicController::Instance(); }
