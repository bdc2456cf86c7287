#include "water/WaterMunicipalityView.h"

#include "engine/Texts.h"
#include "ui/SpendButton.h"
#include "water/WaterMunicipalityLogicController.h"
#include "water/WaterMunicipalityProgressBar.h"

static CurrentWaterMunicipalityData& Data() {
  return WaterMunicipalityLogicController::Instance()->currentWaterMunicipalityData;
}

static std::string DescribeSpeed() {
  // What a boat makes at first.
  constexpr double kilometresPerHour = 14.4;
  const UpgradeLine& speed = Data().speed;
  const std::string now = Tr("water_municipality", "speed_value", speed.Value().RealValue() * kilometresPerHour);
  return speed.IsAtMaximum() ? now
                             : fmt::format("{}  <color=green>+{}</color>", now,
                                           Format(speed.Gain().RealValue() * kilometresPerHour, "0.0"));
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
  const Ref<UpgradeRow> speed = AddRow(Data().speed, "speed", {"water_municipality", "speed"});
  speed->stopsAtGoals = true;
  speed->describe = DescribeSpeed;
  AddRow(Data().earning, "earning", {"water_municipality", "earning"});
}

void WaterMunicipalityView::Refresh() {
  SetTitle(Tr("water_municipality", "title"));
  hire->OfferGems(Data().GetCurrentGemForHire_HydroCleaner());
}

Ref<TownBuilding> WaterMunicipalityView::Home() const { return WaterMunicipalityLogicController::Instance(); }
