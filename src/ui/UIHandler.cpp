#include "ui/UIHandler.h"

#include "core/GameManager.h"
#include "economy/Global_Data_Provider.h"
#include "engine/Camera.h"
#include "engine/PerGame.h"
#include "engine/Screen.h"
#include "platform/ServiceDialog.h"
#include "services/QuillmarshSetup.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/BottomHUD.h"
#include "ui/BuildingPanel.h"
#include "ui/HapticTouchManager.h"
#include "ui/HudCorners.h"
#include "ui/ParticleHandler.h"
#include "ui/SoundController.h"
#include "ui/TOPHUD.h"
#include "ui/TownMoments.h"
#include "ui/UIManager.h"

// In seconds of real time, between what the player is shown and the next thing that comes by itself.
static constexpr double timeForTown = 15;
// When the player last closed a window or was led somewhere.
static PerGame<double> lastShown;

// For so long after the player has moved the camera, nothing takes it away.
static constexpr double timeToLetGo = 4;
static PerGame<double> lastLookedAround;

// Logs each upgrade line whose panel is misspelt, as missions couldn't lead there.
static void CheckScreens(const UIScreenController& screens) {
  for (const UpgradeLine* line : Global_Data_Provider::Get().GetProperties()) {
    const std::string& screen = line->GetBuilding().screenId;
    if (!screens.Find(screen)) LogError("the upgrade line {} belongs to no panel: {}", line->GetRules().id, screen);
  }
}

void UIHandler::OnCreate() {
  Create<SoundController>();
  Button::onAnyPress = [] {
    if (const Ref<UIHandler> hub = Instance()) hub->PlayTapSoundAndHaptic();
  };
  // While a panel is open, signs over the town take no taps: one beside the panel closes it, and must buy nothing by
  // the way.
  Pin::canBeTouched = [] {
    const Ref<UIHandler> hub = Instance();
    return !hub || !hub->IsAnyBottomPanelOpen();
  };
  bottomHUD = Create<BottomHUD>();
  corners = Create<HudCorners>();
  topHUD = Create<TOPHUD>();
  screenController.OnScreenEnableEvent.Add(this, [this](const Ref<IGameScreen>& screen) {
    if (dynamic_cast<BuildingPanel*>(screen.Get())) UpdateCurrentSelectedPanel(screen->screenId());
  });
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { CheckScreens(screenController); });
  lastShown = -timeForTown;
  lastLookedAround = -timeToLetGo;
  screenController.OnScreenDisableEvent.Add(this, [](const Ref<IGameScreen>& screen) {
    if (dynamic_cast<UIWindow*>(screen.Get())) lastShown = Time::Now(Clock::Real);
  });
}

// A tap on the cross that lies on top.
static void CloseTopWindow() {
  Ref<Button> cross;
  Ui::Visit([&cross](Widget& widget) {
    Button* const button = dynamic_cast<Button*>(&widget);
    const bool canBeTapped = button && widget.object->name == "Close" && Ui::At(widget.Area().Center()).Get() == button;
    if (canBeTapped) cross = button;
    return false;
  });
  if (cross && !InputBlock::IsOn()) cross->Click();
}

// Whether the player drags the town or zooms.
static bool IsCameraInHand() {
  const auto drags = [](const Touch& touch) { return !touch.isTaken && touch.delta != Vec2(); };
  return Input::Wheel() != 0 || std::ranges::any_of(Input::Touches(), drags);
}

void UIHandler::OnLateFrame() {
  if (IsCameraInHand()) lastLookedAround = Time::Now(Clock::Real);
  // A page between two chapters counts as a window, too.
  if (!Ui::Root(Layer::Hud).IsShown()) lastShown = Time::Now(Clock::Real);
  screenController.UpdateLoop();
  if (Input::TakeKey("Escape")) CloseTopWindow();
}

bool UIHandler::IsAnyFullScreenOpen() { return UIManager::IsAnyScreenActive(); }

bool UIHandler::IsAnyGeneralPopupActive() {
  const auto fillsScreen = [](const Object* page) {
    const Ref<Widget> widget = Widget::Of(*page);
    return page->IsShown() && widget && widget->TakesTouch();
  };
  return AbstractPopup::IsAnyPopupActive() || std::ranges::any_of(Ui::Root(Layer::Popups).Children(), fillsScreen);
}

bool UIHandler::IsPlayerBusy(bool canIgnoreScreens) {
  if (FTUE_Handler::Instance()->IsTutorialActiveOrJustEnded(5) || !Input::Touches().empty()) return true;
  // An advert, or the store of the platform.
  if (ServiceDialog::IsOpen()) return true;
  // While the bars are hidden, a page of another kind fills the screen.
  if (!Ui::Root(Layer::Hud).IsShown() || Instance()->GetScreenController().GetTopActiveScreen()) return true;
  return !canIgnoreScreens && (IsAnyFullScreenOpen() || IsAnyGeneralPopupActive());
}

Routine UIHandler::WaitUntilIdle(float seconds, float ignoreScreensAfter) {
  double lastBusy = Time::Now(Clock::Real), lastFree = lastBusy;
  while (Time::Now(Clock::Real) - lastBusy < seconds) {
    co_await NextFrame();
    const double now = Time::Now(Clock::Real);
    const bool isCovered = IsAnyFullScreenOpen() || IsAnyGeneralPopupActive();
    if (!isCovered) lastFree = now;
    const bool counts = isCovered && now - lastFree <= ignoreScreensAfter;
    const bool isShown =
        TownMoments::IsUnderWay() || now < std::max(lastShown + timeForTown, lastLookedAround + timeToLetGo);
    if (counts || IsPlayerBusy(true) || isShown) lastBusy = now;
  }
}

void UIHandler::LetPlayerLook() { lastShown = Time::Now(Clock::Real); }

void UIHandler::UpdateCurrentSelectedPanel(const std::string& screenId) {
  previousScreenOpen = std::exchange(currentSelectedScreen, screenId);
}

void UIHandler::OnClickOnFactoryButton() {
  static const std::set<std::string> plants{"IncineratorUpgradePanel", "SeparationUpgradePanel", "RecycleUpgradePanel",
                                            "PowerPlantUpgradePanel"};
  OpenByName(plants.contains(currentSelectedScreen) ? currentSelectedScreen : "DumpyardUpgradePanel");
}

void UIHandler::OpenByName(const std::string& screenId) {
  const Ref<IGameScreen> screen = screenController.Find(screenId);
  if (!screen) return LogError("there is no panel {} to open", screenId);
  dynamic_cast<BuildingPanel&>(*screen).DisplayScreen();
}

void UIHandler::CloseAllPanel(const BuildingPanel* except) {
  for (const std::string& id : screenController.GetAllActiveScreens()) {
    IGameScreen* const screen = screenController.Find(id).Get();
    if (BuildingPanel* panel = dynamic_cast<BuildingPanel*>(screen); panel && panel != except) panel->HideScreen();
    if (BaseScreen* fullScreen = dynamic_cast<BaseScreen*>(screen)) fullScreen->Hide();
  }
  bottomHUD->SetOpen(!except);
  if (except) panelOpenedAt = Time::Now(Clock::Real);
}

void UIHandler::CloseAllBottomPanel() {
  if (Time::Now(Clock::Real) - panelOpenedAt <= 0.31) return;
  const auto* panel = dynamic_cast<BuildingPanel*>(screenController.GetTopActiveScreen().Get());
  const bool mayEndWithAdvert = panel && panel->MayEndWithAdvert(true);
  CloseAllPanel();
  if (mayEndWithAdvert) QuillmarshSetup::DisplayInterstitialOnUpgradeClose();
}

void UIHandler::OnPanelClosed() { bottomHUD->SetOpen(true); }

void UIHandler::PlayTapSoundAndHaptic() {
  SoundController::PlaySound(SoundController::TapSound);
  HapticTouchManager::MediumHapticTouch();
}

// Rings that grow out of a widget and fade, one after the other.
static bool PlayRings(const Ref<Widget>& widget, int count, float seconds) {
  // One ring at a time: a player who holds a button buys faster than rings grow.
  if (widget->object->FindNamed("Ring")) return false;
  const Ref<Surface> ring = widget->Create<Surface>(Color{0, 0, 0, 0}, 44);
  ring->object->name = "Ring";
  ring->Border(7, Theme::Get("yellow")).IgnoreLayout().Fill(-6, -6, -6, -6);
  Scale(ring, 1.25f, seconds).On(Clock::Real).Repeat(count);
  FadeAway(ring, seconds).Repeat(count);
  return true;
}

void UIHandler::PlayUpgradeEffect(const Ref<Widget>& button, Currency paid) {
  if (PlayRings(button, 1, 0.35f)) ParticleHandler::InstantiateparticleOnUpgrade(button, paid);
}
void UIHandler::PlayHighlightAnim(const Ref<Widget>& widget) { PlayRings(widget, 4, 0.7f); }

Vec2 UIHandler::GetWorldToViewPortPoint(const Ref<Component>& place) {
  const Vec2 middle = Screen::SafeArea().Center();
  Vec2 pixel = middle;
  if (const Ref<Widget> widget = place ? place->Find<Widget>() : Ref<Widget>()) {
    pixel = widget->Area().Center();
  } else if (place && Camera::Active()) {
    pixel = Camera::Active()->ToScreen(place->Position());
  }
  return (pixel - middle) / Screen::Unit();
}

namespace {
// The hand lies over all that stands beside the button, and follows the button.
class TappingHand : public Image {
 public:
  TappingHand(const Ref<Widget>& button, bool isRight) : button(button), isRight(isRight) { CoverScreen(); }
  void OnCreate() override {
    hand = Create<Image>("hand");
    MoveLocal(hand, {isRight ? 16.0f : -16.0f, 26, 0}, 0.4f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
    After(Clock::Real, 5, [this] { Destroy(); });
  }
  // Hidden while the button can't be seen: its list may have been scrolled, or something else may lie over it.
  void OnSeen() override {
    const Ref<Widget> touched = button ? Ui::At(button->Area().Center()) : Ref<Widget>();
    hand->SetShown(touched &&
                   (touched == button->object->FindAbove<Button>() || touched->object->Parent() == button->object));
  }
  // The finger touches the lower edge, so that the words above stay readable.
  void Arrange() override {
    if (!button) return;
    const Rect& area = button->Area();
    const Vec2 tip{area.x + area.width * (isRight ? 0.85f : 0.15f), area.y + area.height * 0.8f};
    // The whole hand stays on the screen, also at the lower edge.
    constexpr float side = 130, reach = 26;
    const float lowest = Area().height / Zoom() - side - reach;
    hand->PlaceAt({tip.x / Zoom() - 52, std::min(tip.y / Zoom() - 6, lowest), side, side});
  }

 private:
  const Ref<Widget> button;
  const bool isRight;
  Ref<Image> hand;
};
}  // namespace

void UIHandler::PlayTappingHandOnButton(const Ref<Widget>& button, TaapingHandSide side) {
  DestroyTappinghand();
  Object* layer = button->object;
  while (layer->Parent() != &Engine::Get().Scene()) layer = layer->Parent();
  hand = layer->Create<TappingHand>(button, side == TaapingHandSide::RightSide);
}

void UIHandler::DestroyTappinghand() {
  if (hand) hand->Destroy();
}

void UIHandler::BlockPopupInputBriefly(float seconds) {
  After(Clock::Real, seconds, [block = std::make_shared<InputBlock>()] {});
}
