#include "ui/UIHandler.h"

#include "town/HousingUpgradePanel.h"
#include "ui/BottomHUD.h"
#include "ui/BuildingPanel.h"
#include "ui/HudCorners.h"
#include "ui/SoundController.h"
#include "ui/TOPHUD.h"

void UIHandler::OnCreate() {
  Create<SoundController>();
  Button::onAnyPress = [] {
    if (const Ref<UIHandler> hub = Instance()) hub->PlayTapSoundAndHaptic();
  };
  topHUD = Create<TOPHUD>();
  bottomHUD = Create<BottomHUD>();
  corners = Create<HudCorners>();
}

void UIHandler::OnLateFrame() { screenController.UpdateLoop(); }

void UIHandler::Open(const std::string& screenId) {
  if (const Ref<IGameScreen> screen = screenController.Find(screenId)) dynamic_cast<BuildingPanel&>(*screen).DisplayScreen();
}

void UIHandler::OpenHousePanel(int houseId) {
  if (const Ref<HousingUpgradePanel> panel = Ref<HousingUpgradePanel>(screenController.Find("HousingUpgradePanel").Id())) panel->SetHouseData(houseId);
  Open("HousingUpgradePanel");
}

void UIHandler::CloseAllPanel(const BuildingPanel* except) {
  for (const std::string& id : screenController.GetAllActiveScreens()) {
    BuildingPanel* panel = dynamic_cast<BuildingPanel*>(screenController.Find(id).Get());
    if (panel && panel != except) panel->HideScreen();
  }
  bottomHUD->SetOpen(!except);
}

void UIHandler::OnPanelClosed() { bottomHUD->SetOpen(true); }

void UIHandler::PlayTapSoundAndHaptic() { SoundController::PlaySound(SoundController::TapSound); }

void UIHandler::PlayUpgradeEffect(const Ref<Widget>& button) {
  // A ring that grows out of the button and fades.
  const Ref<Surface> ring = button->Create<Surface>(Color{0, 0, 0, 0}, 44);
  ring->Border(7, Theme::Get("yellow")).IgnoreLayout().Fill(-6, -6, -6, -6);
  Scale(ring, 1.25f, 0.35f).On(Clock::Real);
  Animate(ring, 1, 0, 0.35f, [ring](float alpha) { ring->SetAlpha(alpha); }).On(Clock::Real).Then([ring] { ring->Destroy(); });
}
