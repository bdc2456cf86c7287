#include "ui/BuildingPanel.h"

#include "engine/Texts.h"
#include "events/ChaseManager.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/NotEnoughCashParticle.h"
#include "ui/SpendButton.h"
#include "ui/UIHandler.h"

// --- A row

UpgradeRow::UpgradeRow(UpgradeLine& line, std::string icon, std::string title)
    : Surface(Theme::Get("row"), 34), line(&line), icon(std::move(icon)), title(std::move(title)) {}

void UpgradeRow::OnCreate() {
  image = Create<Image>(icon);
  image->At({0, 0.5f}, {26, 0}, {88, 88});
  name = Create<Text>(title, 40);
  name->Bold().At({0, 0}, {138, 16}, {480, 50});
  value = Create<Text>("", 33, Theme::Get("text soft"));
  value->At({0, 0}, {138, 64}, {480, 42});
  progress = Create<Gauge>();
  progress->At({0, 1}, {138, -20}, {440, 16});
  button = Create<Button>();
  button->object->name = "Upgrade " + title;
  button->At({1, 0.5f}, {-22, 2}, {250, 112});
  price = button->Create<Text>("", 42, Theme::Get("text light"));
  price->Bold().Align(0.5f).Fill(12, 4, 12, 14);
  hold = button->Add<UI_TapAndHold>();
  hold->OnTapAndHold.Add(this, &UpgradeRow::Buy);
  Refresh();
}

void UpgradeRow::ShowModel(const std::string& model) {
  image->Hide();
  if (!modelView) modelView = Create<ModelView>(model);
  modelView->At({0, 0.5f}, {12, 0}, {118, 118});
  modelView->SetModel(model);
}

void UpgradeRow::ShowReward(const std::string& rewardIcon) {
  Create<Image>(rewardIcon)->At({0, 1}, {556, -8}, {40, 40});
}

void UpgradeRow::Refresh() {
  const bool isDone = line->IsAtMaximum();
  value->Set(line->ValueText() + (isDone ? "" : "  <color=green>" + line->GainText() + "</color>"));
  progress->Set(line->MilestonePart());
  price->Set(isDone ? Tr("common", "max") : line->Price() > 0 ? CurrencyMark(line->GetRules().currency) + line->PriceText() : Tr("common", "common_text_free"));
  button->SetActive(!isDone);
  const bool isAffordable = line->CanAfford();
  button->SetColor(Theme::Get(isAffordable ? "green" : "grey")).Thick(Theme::Get(isAffordable ? "green dark" : "grey dark"));
}

void UpgradeRow::Buy() {
  switch (line->Buy()) {
    case UpgradeLine::Purchase::Done:
      ChaseManager::TriggerChaseTask(ChaseTaskType::UPGRADE_HOUSE_FACTORY);
      // A goal is worth a look: the player presses again for what comes after it.
      if (line->IsAtMilestone()) hold->StopTapAndHoldLoop();
      UIHandler::Instance()->PlayUpgradeEffect(button);
      onBought.Raise();
      break;
    case UpgradeLine::Purchase::TooExpensive:
      hold->StopTapAndHoldLoop();
      NotEnoughCashParticle::Show(button, line->GetRules().currency);
      break;
    case UpgradeLine::Purchase::AtMaximum: hold->StopTapAndHoldLoop(); break;
  }
  Refresh();
}

void UpgradeRow::Highlight() {
  StopTweens(this);
  Scale(this, 1.04f, 0.22f).On(Clock::Real).Repeat(4, true).Then([this] { object->SetLocalScale({1, 1, 1}); });
}

// --- The panel

static constexpr float slideSeconds = 0.3f;

void BuildingPanel::OnCreate() {
  UIHandler::Instance()->GetScreenController().AddInstanceIfNotAdded(Ref<IGameScreen>(Id()));
  Every(Clock::Real, 1, 1, [this] {
    if (IsScreenVisible()) RefreshAll();
  });
  // In another language it is made anew when it opens next.
  Texts::OnChanged().Add(this, [this] {
    if (!panel) return;
    panel->Destroy();
    lines.clear();
  });
}

void BuildingPanel::Build() {
  panel = Ui::Root(Layer::Panels).Create<WindowFrame>(Theme::Get("header"), 1010);
  panel->object->name = screenId();
  panel->StandAtBottom();
  // The building stands above it.
  panel->topRoom = 620;
  panel->closeButton->onClick.Add(this, [this] { HideScreen(); });
  rows = panel->content;
  const auto arrow = [this](const char* icon, bool toTheRight) {
    const Ref<Button> button = panel->Create<Button>(Theme::Get("panel"), Theme::Get("panel edge"), 40);
    button->object->name = toTheRight ? "Next" : "Previous";
    button->At({toTheRight ? 1.0f : 0.0f, 0}, {toTheRight ? -30.0f : 30.0f, -104}, {112, 88});
    button->Create<Image>(icon)->At({0.5f, 0.4f}, {0, 0}, {48, 48});
    button->onClick.Add(this, [this, toTheRight] {
      if (CanGo(toTheRight)) Go(toTheRight);
    });
    return button;
  };
  leftArrow = arrow("arrow_left", false);
  rightArrow = arrow("arrow_right", true);
  Fill();
  panel->Hide();
}

Ref<UpgradeRow> BuildingPanel::AddRow(UpgradeLine& line, std::string icon, std::string title) {
  const Ref<UpgradeRow> row = rows->Create<UpgradeRow>(line, std::move(icon), std::move(title));
  row->onBought.Add(this, &BuildingPanel::RefreshAll);
  lines.push_back(row);
  return row;
}

void BuildingPanel::RefreshAll() {
  for (const Ref<UpgradeRow>& row : lines) {
    if (row) row->Refresh();
  }
  leftArrow->SetShown(CanGo(false));
  rightArrow->SetShown(CanGo(true));
  Refresh();
}

void BuildingPanel::Slide(Vec3 from, Vec3 to, bool hidesAtEnd) {
  StopTweens(panel);
  panel->object->SetLocalPosition(from);
  panel->Show();
  Tween slide = MoveLocal(panel, to, slideSeconds);
  slide.On(Clock::Real).Ease(hidesAtEnd ? Ease::InQuad : Ease::OutCubic);
  if (hidesAtEnd) slide.Then([panel = panel] { panel->Hide(); });
}

void BuildingPanel::DisplayScreen(ScreenArgs args) {
  if (!panel) Build();
  UIHandler::Instance()->GetScreenController().OnScreenVisible(Ref<IGameScreen>(Id()));
  RefreshAll();
  if (args.ignoreCloseAnimation) return;
  UIHandler::Instance()->CloseAllPanel(this);
  IsometricCameraTouchControl::Instance()->DisablePanning();
  IsometricCameraTouchControl::Instance()->SetCovered(0.4f);
  FocusOnBuilding();
  Slide({0, 1500, 0}, {0, 0, 0}, false);
}

void BuildingPanel::HideScreen(ScreenArgs args) {
  if (!IsScreenVisible()) return;
  UIHandler::Instance()->GetScreenController().OnScreenHide(Ref<IGameScreen>(Id()));
  if (args.ignoreCloseAnimation) return;
  const Ref<IsometricCameraTouchControl> camera = IsometricCameraTouchControl::Instance();
  camera->StopFollowingTarget();
  camera->ResetZoom();
  camera->SetCovered(0);
  camera->EnablePanning();
  Slide({0, 0, 0}, {0, 1500, 0}, true);
  UIHandler::Instance()->OnPanelClosed();
  OnClosed();
}

void BuildingPanel::SwitchTo(BuildingPanel& next, bool toTheRight) {
  const float way = toTheRight ? 1 : -1;
  HideScreen({.ignoreCloseAnimation = true});
  Slide({0, 0, 0}, {-1400 * way, 0, 0}, true);
  next.DisplayScreen({.ignoreCloseAnimation = true});
  next.FocusOnBuilding();
  next.Slide({1400 * way, 0, 0}, {0, 0, 0}, false);
}
