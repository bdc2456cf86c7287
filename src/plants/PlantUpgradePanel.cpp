#include "plants/PlantUpgradePanel.h"

#include "economy/PersistentTimerHandler.h"
#include "engine/Texts.h"
#include "missions/MissionHandler.h"
#include "plants/DumpYard.h"
#include "plants/FactoryData.h"
#include "ui/TownBuilding.h"
#include "widgets/InfoTabs.h"
#include "widgets/SpendButton.h"

void PlantUpgradePanel::FillPages(const Look& look) {
  texts = look.texts;
  SetHeaderColor(Theme::Get(look.color));
  ShowPicture(look.picture);
  CurrentIncineratorData& data = Data();
  tabs = rows->Create<Info_TopTwoButton>(Tr(texts, "work"), Tr(texts, "trucks"));
  rows = tabs->panel_Tab_1;
  processing = AddRow(data.processing, look.workIcon, {texts, "processing"});
  AddRow(data.earning, "earning", {texts, look.earning});
  stock = rows->Create<InfoRow>("trash", Tr("dumpyard", "waiting"));
  rows = tabs->panel_Tab_2;
  hire = AddRow(data.hire, "truck", {texts, "hire"});
  hire->SetShown(IsHiring());
  hire->ShowModel(look.truckModel);
  hire->describe = [this] { return DescribeTrucks(); };
  hire->gemButton->SetAnalyticsEvent(look.hireEvent);
  advert = hire->AddAdvert(look.loanEvent);
  advert->SetLabel(Tr("common", "half_an_hour"));
  advert->onSuccess.Add(this, [this] {
    Loan().Lend(Trucks());
    PlayParticle();
    RefreshAll();
  });
  AddRow(data.truckSpeed, "speed", {texts, "speed"});
  capacity = AddRow(data.truckCapacity, "capacity", {texts, "capacity"});
}

std::string PlantUpgradePanel::DescribeHires(int count, bool canHire, double secondsLent) {
  std::string text = std::to_string(count);
  if (canHire) text += "  <color=green>+1</color>";
  if (secondsLent > 0) text += "  <icon=clock> " + TimerDetails::FormatTimer(secondsLent);
  return text;
}

std::string PlantUpgradePanel::DescribeTrucks() const {
  return DescribeHires(TruckCount(), !Data().hire.IsAtMaximum(), Loan().IsThere() ? Loan().timer.remainTime : 0);
}

void PlantUpgradePanel::Refresh() {
  SetTitle(Tr(texts, "title"));
  stock->text->Set(DumpYard::Instance()->stockText);
  advert->SetShown(IsHiring() && !Loan().IsThere() && MissionHandler::Instance()->Is_X_MissionCompleted());
}

void PlantUpgradePanel::TurnTo(const UpgradeLine& line) {
  const bool isWork = &line == &Data().processing || &line == &Data().earning;
  tabs->SetSelected(isWork ? CurrentTabState::Tab_1 : CurrentTabState::Tab_2);
}

float PlantUpgradePanel::Pace(const UpgradeLine& raised) const {
  const auto value = [&](const UpgradeLine& line) {
    return line.ValueAt(line.Level() + (&line == &raised)).GetFloat();
  };
  const CurrentIncineratorData& data = Data();
  const Fleet::Ways& ways = Trucks()->GetWays();
  // A truck drives so many metres a second at first, and is loaded for so many seconds.
  constexpr float speed = 9, loading = 5.3f;
  const float driving = (ways.toLoad.Length() + ways.loaded.Length()) / (speed * value(data.truckSpeed));
  const float trucks = float(TruckCount() + (&raised == &data.hire));
  return trucks * value(data.truckCapacity) / (driving + loading + value(data.processing));
}

const UpgradeLine* PlantUpgradePanel::FindHelp(bool isForBoxes) const {
  const CurrentIncineratorData& data = Data();
  // Upgrades for cash come before those for gems.
  const auto worth = [this](const UpgradeLine* line) {
    return std::tuple(line->PaidIn() == Currency::Money, line->CanUpgrade(), Pace(*line));
  };
  const UpgradeLine* best = nullptr;
  for (const UpgradeLine* line : {&data.processing, &data.truckCapacity, &data.truckSpeed, &data.hire}) {
    if (isForBoxes && line == &data.truckCapacity) continue;
    if (!line->IsAtMaximum() && (!best || worth(line) > worth(best))) best = line;
  }
  return Home()->IsOpen() ? best : nullptr;
}
