#include "plants/DumpyardUpgradePanel.h"

#include "core/App.h"
#include "engine/Texts.h"
#include "plants/Data_DumpYard.h"
#include "plants/Data_Separation.h"
#include "plants/Data_incinerator.h"
#include "plants/DumpYard.h"
#include "plants/IncineratorUpgradePanel.h"
#include "plants/SeparationUpgradePanel.h"
#include "progression/PrestigeHandler.h"
#include "store/SpecialIapRow.h"
#include "widgets/ObjectParticleEffectHandler.h"
#include "widgets/SmallWidgets.h"
#include "widgets/SpendButton.h"

namespace {
struct Help {
  Ref<BuildingPanel> panel;
  const UpgradeLine* line = nullptr;
};
}  // namespace

// What can still be raised so that more is fetched from here: of the plant's lines the one that stayed behind most.
// Nothing when all plants do their best.
static Help FindHelp() {
  const auto in = [](const Ref<BuildingPanel>& panel, const CurrentIncineratorData& data) -> Help {
    const std::array lines{&data.processing, &data.truckCapacity, &data.truckSpeed};
    const auto part = [](const UpgradeLine* line) { return float(line->Level()) / float(line->Cap()); };
    const UpgradeLine* line = *std::ranges::min_element(lines, {}, part);
    return line->IsAtMaximum() ? Help() : Help{panel, line};
  };
  const Ref<Data_Separation> separation = Data_Separation::Instance();
  if (PrestigeHandler::CurrentPrestigeLevel() > 0 && separation && !separation->lock->lockedObject) {
    const Help help = in(App::GetModule<SeparationUpgradePanel>(), separation->currentSepa_data);
    if (help.line) return help;
  }
  const Ref<Data_incinerator> incinerator = Data_incinerator::Instance();
  if (!incinerator || incinerator->lock->lockedObject) return {};
  return in(App::GetModule<IncineratorUpgradePanel>(), incinerator->currentIncin_data);
}

void DumpyardUpgradePanel::Fill() {
  CurrentDumpyardData& data = Data_DumpYard::Instance()->currentDumpyardData;
  ShowPicture("dumpyard");
  const bool isBurnt = PrestigeHandler::CurrentPrestigeLevel() == 0;
  full = rows->Create<InfoRow>("warning", Tr("dumpyard", "full"), Tr("dumpyard", isBurnt ? "burn_more" : "sort_more"));
  AddShowMe(full, "Fetch more", ShowHelp);
  full->Hide();
  capacity = AddRow(data.capacity, "capacity", {"dumpyard", "capacity"});
  capacity->AnswerTo("dumpYard_upgrade_tutorial_button_action");
  AddRow(data.earning, "earning", {"dumpyard", "earning"});
  expand = AddRow(data.expand, "plus", {"dumpyard", "expand"});
  expand->isExtra = true;
  expand->gemButton->SetAnalyticsEvent("Gem_dumpexpand");
  expand->onBought.Add(this, [] { ObjectParticleEffectHandler::ShowDumpYardParticleEffect(); });
  advert = expand->AddAdvert("Rv_Dumpcapacity");
  advert->onSuccess.Add(this, &DumpyardUpgradePanel::ExpandByAdvert);
  rows->Create<SpecialIapRow>(SPECIAL_IAP_DUMP_YARD_UNLIMITED_CAPACITY, "trash", "yard");
  AddNextStep("flame", "incinerator", Data_incinerator::Instance());
  // It never says anything else than the sign in the yard.
  DumpYard::Instance()->stockText.onChanged.Add(panel.Get(), [this](const std::string& stock) {
    SetTitle(Tr("dumpyard", "title"), stock);
    TellRoom();
  });
}

static bool IsNearlyFull() {
  const Ref<Data_DumpYard> yard = Data_DumpYard::Instance();
  const float room = yard->currentDumpyardData.GetFinalCapacityOfManager();
  return !yard->IsEndless() && DumpYard::Instance()->totalDumpCollected > 0.9f * room;
}

bool DumpyardUpgradePanel::HoldsUpTrucks() { return IsNearlyFull() && FindHelp().line; }

void DumpyardUpgradePanel::ShowHelp() {
  if (const Help help = FindHelp(); help.line) help.panel->PlayHighLight(*help.line);
}

// Once shown, the row keeps its place until the panel closes, so that nothing moves under the player's finger.
void DumpyardUpgradePanel::TellRoom() {
  const bool isFull = IsNearlyFull();
  full->image->SetIcon(isFull ? "warning" : "check");
  full->title->Set(Tr("dumpyard", isFull ? "full" : "room_again"));
}

void DumpyardUpgradePanel::ExpandByAdvert() {
  Data_DumpYard::Instance()->currentDumpyardData.AddDumpyardCapacity_By_Rv(PrestigeHandler::CurrentPrestigeLevel());
  DumpYard::Instance()->Refresh();
  PlayParticle();
  ObjectParticleEffectHandler::ShowDumpYardParticleEffect();
  RefreshAll();
}

void DumpyardUpgradePanel::Refresh() {
  const Ref<Data_DumpYard> yard = Data_DumpYard::Instance();
  const CurrentDumpyardData& data = yard->currentDumpyardData;
  const bool isUnlimited = yard->IsEndless();
  SetTitle(Tr("dumpyard", "title"), DumpYard::Instance()->stockText);
  // Nobody is sold room that he owns already.
  expand->SetShown(!yard->isDumpYardUnlimited);
  advert->SetLabel(Tr("dumpyard", "advert", data.TonsByAdvert(PrestigeHandler::CurrentPrestigeLevel())));
  if (isUnlimited && !std::exchange(capacity->isComplete, true)) {
    capacity->describe = [] { return Tr("dumpyard", "capacity_unlimited"); };
    capacity->Refresh();
  }
}

Ref<TownBuilding> DumpyardUpgradePanel::Home() const { return Data_DumpYard::Instance(); }

void DumpyardUpgradePanel::OnOpened() {
  Data_DumpYard::Instance()->DisableHandOnDumpYard();
  full->SetShown(HoldsUpTrucks());
  TellRoom();
}
