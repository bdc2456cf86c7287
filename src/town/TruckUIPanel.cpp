#include "town/TruckUIPanel.h"

#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "missions/MissionHandler.h"
#include "progression/PrestigeHandler.h"
#include "town/NewTruckHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/SmallWidgets.h"
#include "ui/SpendButton.h"

// Gems only stand in for cash where it is a matter of some time to earn it.
static constexpr double leastCashPriceForGems = 2000;

namespace {
struct Look {
  const char *picture, *gemEvent;
  // From which the model can be had.
  int chapter;
};
}  // namespace

static const Look& LookOf(TruckModel model) {
  static constexpr Look looks[] = {{"truck1", "Gem_Hiretruck_T1", 0},   {"truck2", "Gem_Hiretruck_T2", 0},
                                   {"truck3", "Gem_Hiretruck_T3", 1},   {"truck4", "Gem_Hiretruck_T4", 2},
                                   {"drone", "Gem_Hire_garbodrone", 1}, {"helicopter", "Gem_Hire_chubbychopper", 2}};
  return looks[size_t(model)];
}

static bool IsAvailable(TruckModel model) { return PrestigeHandler::CurrentPrestigeLevel() >= LookOf(model).chapter; }

void TruckUIPanel::Fill() {
  SetHeaderColor(Theme::Get("blue"));
  ShowPicture("truck_depot");
  const Ref<Row> tabs = rows->Create<Row>(12);
  tabs->Stretch().SetSize({0, 124});
  for (size_t i = 0; i < buttonList_Truck.size(); ++i) {
    const TruckModel model = TruckModel(i);
    const Ref<Button> tab = buttonList_Truck[i] = tabs->Create<Button>();
    tab->object->name = EnumName(model);
    tab->Grow();
    const Ref<ModelView> picture = tab->Create<ModelView>(LookOf(model).picture);
    picture->At({0.5f, 0.4f}, {}, {108, 108});
    picture->SetLocked(!IsAvailable(model));
    if (!IsAvailable(model)) tab->Create<Image>("lock")->At({1, 1}, {-6, -14}, {46, 46});
    tab->onClick.Add(this, [this, model] { OnClickOnTruck(model); });
  }
  const Ref<Opening> counter = panel->Create<Opening>();
  counter->At({0, 0}, {250, -196}, {500, 196});
  counter->object->SetIndex(0);
  HumanWithSpeechBubble = counter->Create<Widget>();
  HumanWithSpeechBubble->At({0, 1}, {}, {460, 176}).Hide();
  const Ref<ModelView> face = HumanWithSpeechBubble->Create<ModelView>("person5");
  face->SetFocus("head");
  face->At({0, 1}, {}, {160, 160});
  const Ref<Surface> bubble = HumanWithSpeechBubble->Create<Surface>(Theme::Get("panel"), 30);
  bubble->Shadow(12).At({0, 0}, {178, 20}, {290, 96});
  bubble->Create<Text>(Tr("truck_depo", "hello"), 32)->Wrap().Align(0.5f).Fill(18, 8, 18, 8);

  lockPanel = rows->Create<Surface>(Theme::Get("row"), 34);
  // As tall as the rows in whose place it stands.
  lockPanel->SetSize({0, 548});
  lockPicture = lockPanel->Create<ModelView>(LookOf(TruckModel::Type3).picture);
  lockPicture->At({0.5f, 0}, {0, 50}, {380, 380});
  lockText = lockPanel->Create<Text>("", 40);
  lockText->Bold().Align(0.5f).At({0.5f, 1}, {0, -44}, {860, 56});

  rows = unlockPanel = rows->Create<Column>(16);
  unlockPanel->Stretch();
  TruckInfoScriptableObject& data = *NewTruckHandler::Instance()->GetData(currentSelectedModelType);
  hire = AddRow(data.hire, "truck", {"truck_depo", "hire"});
  advert = hire->AddAdvert("RV_Hiretruck_truckdepot");
  advert->SetLabel(Tr("truck_depo", "advert"));
  advert->onSuccess.Add(this, [this] {
    NewTruckHandler::Instance()->HireTruck(currentSelectedModelType, true);
    PlayParticle();
    RefreshAll();
  });
  loading = AddRow(data.loadingSpeed, "speed", {"truck_depo", "loading"});
  loading->AnswerTo("speed_upgrade_tutorial_button_action");
  loading->stopsAtGoals = true;
  earning = AddRow(data.earning, "earning", {"truck_depo", "earning"});
  earning->AnswerTo("earning_upgrade_tutorial_button_action");
}

void TruckUIPanel::OnClickOnTruck(TruckModel model) {
  currentSelectedModelType = model;
  TruckInfoScriptableObject& data = *NewTruckHandler::Instance()->GetData(model);
  hire->SetLine(data.hire);
  loading->SetLine(data.loadingSpeed);
  earning->SetLine(data.earning);
  RefreshAll();
}

void TruckUIPanel::Refresh() {
  const TruckModel model = currentSelectedModelType;
  const Look& look = LookOf(model);
  const Ref<NewTruckHandler> depot = NewTruckHandler::Instance();
  const TruckInfoScriptableObject& data = *depot->GetData(model);
  SetTitle(Tr("truck_depo", EnumName(model)),
           IsAvailable(model) ? Tr("truck_depo", "capacity", data.tuning.capacity) : "");
  for (size_t i = 0; i < buttonList_Truck.size(); ++i)
    buttonList_Truck[i]->Paint(i == size_t(model) ? "yellow" : "row");
  unlockPanel->SetShown(IsAvailable(model));
  lockPanel->SetShown(!IsAvailable(model));
  lockPicture->SetModel(look.picture);
  lockText->Set("<icon=lock> " + Tr("truck_depo", "locked", look.chapter + 1));

  hire->ShowModel(look.picture);
  hire->gemButton->SetAnalyticsEvent(look.gemEvent);
  const bool areGemsWelcome = data.hire.Price() >= leastCashPriceForGems &&
                              DataStructure::Instance()->CanPay(Currency::Gems, data.tuning.hireCost_gems);
  hire->OfferGems(areGemsWelcome ? data.tuning.hireCost_gems : 0);
  advert->SetShown(depot->CanHireByAdvert(model) && MissionHandler::Instance()->Is_X_MissionCompleted());
  // There is nothing to improve before the first one is there.
  for (const Ref<UpgradeRow>& row : {loading, earning}) row->button->SetActive(data.truckCurrentQuantity() > 0);
}

void TruckUIPanel::OnOpened() {
  // Nobody comes back to a truck that isn't for sale yet.
  if (!IsAvailable(currentSelectedModelType)) OnClickOnTruck(TruckModel::Type1);
  if (announced) OnClickOnTruck(*std::exchange(announced, {}));
  if (!FTUE_Handler::Instance()->isFTUEDone) return;
  HumanWithSpeechBubble->Show();
  HumanWithSpeechBubble->object->SetLocalPosition({0, 190, 0});
  MoveLocal(HumanWithSpeechBubble, {0, 0, 0}, 0.25f).Delay(0.3f).Ease(Ease::OutBack).On(Clock::Real);
  timertoDiableSpeech.Stop();
  timertoDiableSpeech = After(Clock::Real, 3.5f, [this] {
    if (!HumanWithSpeechBubble) return;
    MoveLocal(HumanWithSpeechBubble, {0, 190, 0}, 0.3f)
        .Ease(Ease::InQuad)
        .On(Clock::Real)
        .Then([human = HumanWithSpeechBubble] { human->Hide(); });
  });
}

// The first truck is seen on its way to the first pile.
void TruckUIPanel::OnClosed() {
  const bool isFirstTrip = DataStructure::Instance()->totalTrashTonCollected() == 0;
  if (isFirstTrip && NewTruckHandler::Instance()->GetAllHire() > 0) IsometricCameraTouchControl::Instance()->GoHome();
}

void TruckUIPanel::TurnTo(const UpgradeLine& line) {
  for (size_t i = 0; i < buttonList_Truck.size(); ++i) {
    const TruckInfoScriptableObject& data = *NewTruckHandler::Instance()->GetData(TruckModel(i));
    if (&line == &data.hire || &line == &data.loadingSpeed || &line == &data.earning) OnClickOnTruck(TruckModel(i));
  }
}

Ref<TownBuilding> TruckUIPanel::Home() const { return NewTruckHandler::Instance(); }

bool TruckUIPanel::CanGo(bool toTheRight) {
  return toTheRight ? currentSelectedModelType < TruckModel::Type4
                    : currentSelectedModelType > TruckModel::Type1 && currentSelectedModelType <= TruckModel::Type4;
}
