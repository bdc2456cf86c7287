#include "municipality/MunicipalityUpgradePanel.h"

#include "engine/Texts.h"
#include "municipality/MunicipalityManager.h"
#include "progression/PrestigeHandler.h"
#include "ui/SpendButton.h"

using Type = MunicipalityType;

static const char* PictureOf(Type kind) {
  return kind == Type::Heli ? "helicopter_municipality" : kind == Type::Drone ? "drone_municipality" : "worker";
}
static bool IsAvailable(Type kind) {
  return PrestigeHandler::CurrentPrestigeLevel() >= MunicipalityManager::FirstChapter(kind);
}
static MunicipalityCurrentData& DataOf(Type kind) { return MunicipalityManager::Instance()->GetData(kind); }

void MunicipalityUpgradePanel::Fill() {
  SetHeaderColor(Theme::Get("green"));
  ShowPicture("municipality");
  const Ref<Row> tabs = rows->Create<Row>(12);
  tabs->Stretch().SetSize({0, 124});
  for (size_t i = 0; i < buttonImageList.size(); ++i) {
    const Type kind = Type(i + 1);
    const Ref<Button> tab = buttonImageList[i] = tabs->Create<Button>();
    tab->object->name = EnumName(kind);
    tab->Grow();
    const Ref<ModelView> picture = tab->Create<ModelView>(PictureOf(kind));
    picture->At({0.5f, 0.4f}, {}, {108, 108});
    picture->SetLocked(!IsAvailable(kind));
    if (!IsAvailable(kind)) tab->Create<Image>("lock")->At({1, 1}, {-6, -14}, {46, 46});
    tab->onClick.Add(this, [this, kind] { OnClickOnButton(kind); });
  }

  lockedObj = rows->Create<Surface>(Theme::Get("row"), 34);
  // As tall as the rows in whose place it stands.
  lockedObj->SetSize({0, 548});
  lockPicture = lockedObj->Create<ModelView>(PictureOf(Type::Drone));
  lockPicture->At({0.5f, 0}, {0, 50}, {380, 380});
  lockText = lockedObj->Create<Text>("", 40);
  lockText->Bold().Align(0.5f).At({0.5f, 1}, {0, -44}, {860, 56});

  rows = unlockObj = rows->Create<Column>(16);
  unlockObj->Stretch();
  MunicipalityCurrentData& data = DataOf(currentSelectedMunicipalityType);
  hire = AddRow(data.hire, "cleaner", {"municipality", "hire"});
  advert = hire->AddAdvert("");
  advert->SetLabel(Tr("municipality", "advert"));
  advert->onSuccess.Add(this, [this] {
    MunicipalityManager::Instance()->HireUsingRV(currentSelectedMunicipalityType);
    PlayParticle();
    RefreshAll();
  });
  speed = AddRow(data.speed, "speed", {"municipality", "speed"});
  speed->stopsAtGoals = true;
  earning = AddRow(data.earning, "earning", {"municipality", "earning"});
}

void MunicipalityUpgradePanel::OnClickOnButton(Type kind) {
  currentSelectedMunicipalityType = kind;
  MunicipalityCurrentData& data = DataOf(kind);
  hire->SetLine(data.hire);
  speed->SetLine(data.speed);
  earning->SetLine(data.earning);
  RefreshAll();
}

void MunicipalityUpgradePanel::Refresh() {
  const Type kind = currentSelectedMunicipalityType;
  const int count = DataOf(kind).GetTotalCount();
  SetTitle(Tr("municipality", EnumName(kind)), IsAvailable(kind) ? Tr("municipality", "state", count) : "");
  for (size_t i = 0; i < buttonImageList.size(); ++i) buttonImageList[i]->Paint(Type(i + 1) == kind ? "yellow" : "row");
  unlockObj->SetShown(IsAvailable(kind));
  lockedObj->SetShown(!IsAvailable(kind));
  lockPicture->SetModel(PictureOf(kind));
  lockText->Set("<icon=lock> " + Tr("municipality", "locked", MunicipalityManager::FirstChapter(kind) + 1));
  hire->ShowModel(PictureOf(kind));
  hire->gemButton->SetAnalyticsEvent(WorkerNames::Of(kind).gemEvent);
  advert->SetAnalyticsEvent(WorkerNames::Of(kind).advertPlacement);
  earning->title->Set(Tr("municipality", kind == Type::Human ? "earning" : "earning_trip"));
  advert->SetShown(MunicipalityManager::Instance()->CanHireUsingRV(kind));
  // There is nothing to improve before the first one is there.
  for (const Ref<UpgradeRow>& row : {speed, earning}) row->button->SetActive(count > 0);
}

void MunicipalityUpgradePanel::TurnTo(const UpgradeLine& line) {
  for (const Type kind : {Type::Human, Type::Drone, Type::Heli}) {
    const MunicipalityCurrentData& data = DataOf(kind);
    if (&line == &data.hire || &line == &data.speed || &line == &data.earning) OnClickOnButton(kind);
  }
}

Ref<TownBuilding> MunicipalityUpgradePanel::Home() const { return MunicipalityManager::Instance(); }
