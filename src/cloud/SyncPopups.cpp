#include "cloud/SyncPopups.h"

#include "cloud/SyncUIView.h"

Ref<Column> SyncBaseScreen::AddColumn(float gap) {
  const Ref<Column> column = window->content->Create<Column>(gap, Vec2{36, 16});
  column->Stretch();
  return column;
}

Ref<Button> SyncBaseScreen::AddButton(const Ref<Column>& column, const char* key, const char* color,
                                      std::function<void()> click) {
  const Ref<Button> button = column->Create<Button>(color);
  button->object->name = key;
  button->SetSize({0, 120});
  button->AddLabel(Tr("account", key));
  button->onClick.Add(this, std::move(click));
  return button;
}

void SyncBaseScreen::AddText(const Ref<Column>& column, const std::string& text) {
  column->Create<Text>(text, Theme::Size("body"))->Align(0.5f).Wrap().SetSize({800, 0});
}

// --- A town in a few words

static void AddFacts(const Ref<Column>& column, const UserProfileSnapShot& town) {
  column->Create<Image>(fmt::format("cup_{}", town.prestigeIndex + 1), Vec2{170, 170});
  column->Create<Text>(Tr("account", "chapter", town.prestigeIndex + 1), Theme::Size("title"))->Bold().Align(0.5f);
  column->Create<Text>(Tr("account", "missions", town.missionLevel), Theme::Size("body"), Theme::Get("text soft"))
      ->Align(0.5f);
  const std::string purse =
      fmt::format("<icon=cash> {}   <icon=gem> {}", town.totalCash.ToShortString(), town.totalGem.ToShortString());
  column->Create<Text>(purse, Theme::Size("label"))->Bold().Align(0.5f);
  column->Create<Text>(Tr("account", "last_played"), Theme::Size("small"), Theme::Get("text soft"))->Align(0.5f);
  column->Create<Text>(town.LastPlayedText(), Theme::Size("body"))->Bold().Align(0.5f);
}

UserProfileView::UserProfileView(std::string title, UserProfileSnapShot town)
    : Button(Theme::Get("row"), Theme::Get("panel edge")), title(std::move(title)), town(town) {}

void UserProfileView::OnCreate() {
  const Ref<Column> column = Create<Column>(14, Vec2{20, 30});
  column->Fill();
  column->Create<Text>(title, Theme::Size("label"))->Bold().Align(0.5f);
  AddFacts(column, town);
  SetSize({0, column->Wanted().y});
  toggleView = Create<Image>("check", Vec2{84, 84});
  toggleView->At({1, 0}, {26, -26}, {84, 84});
}

void UserProfileView::DisplayAsSelected(bool selected) {
  isSelected = selected;
  Border(selected ? 10 : 0, Theme::Get("green"));
  toggleView->SetShown(selected);
}

// --- The choice between two towns

void AksUserForConfirmationView::Fill() {
  window->SetTitle(Tr("account", "which_town"));
  const Ref<Column> column = AddColumn();
  AddText(column, Tr("account", "which_town_text"));
  const Ref<Row> towns = column->Create<Row>(28);
  userProfileViewLocal = towns->Create<UserProfileView>(Tr("account", "here"), local);
  userProfileViewRemote = towns->Create<UserProfileView>(Tr("account", "there"), remote);
  userProfileViewLocal->object->name = "this town";
  userProfileViewRemote->object->name = "other town";
  for (const Ref<UserProfileView>& view : {userProfileViewLocal, userProfileViewRemote}) {
    view->Grow();
    view->onClick.Add(this, [this, view] { Choose(view == userProfileViewLocal); });
  }
  confirmButton = AddButton(column, "go_on", "green", [this] {
    SetButtonsActive(false);
    OnUserDecision.Raise(userProfileViewLocal->IsSelected()    ? SyncDecisionType::Local
                         : userProfileViewRemote->IsSelected() ? SyncDecisionType::Remote
                                                               : SyncDecisionType::Cancel);
  });
  // The town that was played last is chosen at first, so that nobody loses it by tapping on. But where one is chapters
  // ahead, it is that one: the other may have just begun, on a new device or after a damaged save.
  const bool isLocalLast = local.lastPlayed <= 0 || remote.lastPlayed <= local.lastPlayed;
  const int chaptersAhead = local.prestigeIndex - remote.prestigeIndex;
  Choose(chaptersAhead == 0 ? isLocalLast : chaptersAhead > 0);
}

void AksUserForConfirmationView::Choose(bool isLocal) {
  userProfileViewLocal->DisplayAsSelected(isLocal);
  userProfileViewRemote->DisplayAsSelected(!isLocal);
  confirmButton->SetActive(true);
}

void AksUserForConfirmationView::SetButtonsActive(bool active) {
  for (const Ref<Button>& button :
       {confirmButton, Ref<Button>(userProfileViewLocal), Ref<Button>(userProfileViewRemote)})
    button->SetActive(active);
}

void AksUserForConfirmationView::OnClickClose() {
  if (confirmButton->IsActiveButton()) OnUserDecision.Raise(SyncDecisionType::Cancel);
}

void ProfileSwitchConfirmationView::Fill() {
  window->SetTitle(Tr("account", "take_it"));
  const Ref<Column> column = AddColumn(), facts = column->Create<Column>(12);
  AddFacts(facts, town);
  AddText(column, Tr("account", "take_it_text"));
  AddButton(column, "load", "green", [this] { OnUserDecision.Raise(SyncDecisionType::LoadData); });
  AddButton(column, "back", "quiet", [this] { OnClickClose(); });
}

// --- The account

void DisconnectConfirmationView::Fill() {
  window->SetTitle(Tr("account", "disconnect_title"));
  const Ref<Column> column = AddColumn();
  AddText(column, Tr("account", "disconnect_text"));
  AddButton(column, "disconnect", "red", [this] {
    syncManager->OnDisconnectFB([this] {
      HideAndDestroy();
      OnDisconnect.Raise();
    });
  });
  AddButton(column, "stay", "quiet", [this] { HideAndDestroy(); });
}

void GameLoginScreen::Fill() {
  window->SetTitle(Tr("account", "login_title"));
  const Ref<Column> column = AddColumn();
  AddText(column, Tr("account", "login_text"));
  AddButton(column, "connect", "green", [this] {
    HideAndDestroy();
    syncManager->OnLoginButtonClicked({});
  });
  AddButton(column, "later", "quiet", [this] { HideAndDestroy(); });
}

// --- The sign that something takes its time

Ref<LoadingIndicator> LoadingIndicator::GetInstance() {
  const Ref<LoadingIndicator> one = Ui::Root(Layer::System).FindBelow<LoadingIndicator>();
  return one ? one : Ui::Root(Layer::System).Create<LoadingIndicator>();
}

void LoadingIndicator::OnCreate() {
  At({0.5f, 0.5f}, {}, {200, 200});
  const Ref<Surface> card = Create<Surface>(Theme::Get("panel"), Theme::Size("panel corner"));
  card->Shadow().Fill();
  const Ref<Image> icon = card->Create<Image>("cloud", Vec2{120, 120});
  icon->At({0.5f, 0.5f}, {}, {120, 120});
  Scale(icon, 1.15f, 0.6f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  Hide();
}

void LoadingIndicator::DisplayLoading(const std::string& key) {
  const Ref<LoadingIndicator> one = GetInstance();
  one->locks.push_back(one->processLock.GetLock(key));
  one->locks.back()->lockEnable = true;
  one->locks.back()->UpdateLock();
  one->UpdateScreen();
}

void LoadingIndicator::HideLoading(const std::string& key) {
  const Ref<LoadingIndicator> one = GetInstance();
  const auto lock = std::find_if(one->locks.begin(), one->locks.end(),
                                 [&](const auto& known) { return known->lockContentName == key; });
  if (lock == one->locks.end()) return;
  one->processLock.RemoveLock(*lock);
  one->locks.erase(lock);
  one->UpdateScreen();
}

void LoadingIndicator::HideLoadingForcefully() {
  const Ref<LoadingIndicator> one = GetInstance();
  one->processLock.RemoveAllLocks();
  one->locks.clear();
  one->UpdateScreen();
}
