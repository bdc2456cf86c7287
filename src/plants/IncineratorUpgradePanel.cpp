#include "plants/IncineratorUpgradePanel.h"

#include "economy/PersistentTimerHandler.h"
#include "engine/Texts.h"
#include "missions/MissionHandler.h"
#include "plants/Data_PowerPlant.h"
#include "plants/Data_incinerator.h"
#include "plants/PowerPlantUpgradePanel.h"
#include "progression/PrestigeHandler.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "town/DumpyardUpgradePanel.h"
#include "ui/InfoTabs.h"
#include "ui/SpendButton.h"

// More trucks are a matter of the first chapter: later the separation plant feeds the fire.
static bool IsHiring() { return PrestigeHandler::CurrentPrestigeLevel() == 0; }

void IncineratorUpgradePanel::Fill() {
  SetHeaderColor(Theme::Get("red"));
  ShowPicture("incinerator");
  CurrentIncineratorData& data = Data_incinerator::Instance()->currentIncin_data;
  tabs = rows->Create<Info_TopTwoButton>(Tr("incinerator", "fire"), Tr("incinerator", "trucks"));
  rows = tabs->panel_Tab_1;
  AddRow(data.processing, "flame", {"incinerator", "processing"})
      ->AnswerTo("incinerator_upgrade_tutorial_button_action");
  AddRow(data.earning, "earning", {"incinerator", "earning"});
  stock = rows->Create<InfoRow>("trash", Tr("incinerator", "stock"));
  rows = tabs->panel_Tab_2;
  hire = AddRow(data.hire, "truck", {"incinerator", "hire"});
  hire->SetShown(IsHiring());
  hire->ShowModel("truck_incinerator");
  hire->describe = [this] { return DescribeTrucks(); };
  hire->gemButton->SetAnalyticsEvent("Gem_Add_Incintruck");
  advert = hire->AddAdvert("RV_Addtruck_Incin");
  advert->SetLabel(Tr("incinerator", "half_an_hour"));
  advert->onSuccess.Add(this, [this] {
    Data_incinerator::Instance()->LendTruck();
    PlayParticle();
    RefreshAll();
  });
  AddRow(data.truckSpeed, "speed", {"incinerator", "speed"});
  const Ref<UpgradeRow> capacity = AddRow(data.truckCapacity, "capacity", {"incinerator", "capacity"});
  capacity->SetShown(PrestigeHandler::CurrentPrestigeLevel() != 1);
  if (IsHiring()) capacity->OfferGems(Data_incinerator::Instance()->gemCostForTruckCapacityUpgrade);
  capacity->gemButton->SetAnalyticsEvent("Gem_Incin_Truckcap");
}

std::string IncineratorUpgradePanel::DescribeTrucks() const {
  const Ref<Data_incinerator> incinerator = Data_incinerator::Instance();
  std::string text = std::to_string(incinerator->GetTotalTruckTogenerate());
  if (!incinerator->currentIncin_data.hire.IsAtMaximum()) text += "  <color=green>+1</color>";
  if (incinerator->HasTemporaryTruck())
    text += "  <icon=clock> " + TimerDetails::FormatTimer(incinerator->timer.remainTime);
  return text;
}

void IncineratorUpgradePanel::Refresh() {
  const Ref<Data_incinerator> incinerator = Data_incinerator::Instance();
  SetTitle(Tr("incinerator", "title"));
  stock->text->Set(Tr("dumpyard", "stock", DumpYard::Instance()->totalDumpCollected,
                      Data_DumpYard::Instance()->currentDumpyardData.GetFinalCapacityOfManager()));
  advert->SetShown(IsHiring() && !incinerator->HasTemporaryTruck() &&
                   MissionHandler::Instance()->Is_X_MissionCompleted());
}

void IncineratorUpgradePanel::TurnTo(const UpgradeLine& line) {
  const CurrentIncineratorData& data = Data_incinerator::Instance()->currentIncin_data;
  tabs->SetSelected(&line == &data.processing || &line == &data.earning ? CurrentTabState::Tab_1
                                                                        : CurrentTabState::Tab_2);
}

Ref<TownBuilding> IncineratorUpgradePanel::Home() const { return Data_incinerator::Instance(); }

BuildingPanel* IncineratorUpgradePanel::Neighbour(bool toTheRight) {
  if (!toTheRight) return object->Parent()->FindBelow<DumpyardUpgradePanel>().Get();
  return Data_PowerPlant::Instance()->PowerPlant_unlock ? object->Parent()->FindBelow<PowerPlantUpgradePanel>().Get()
                                                        : nullptr;
}
