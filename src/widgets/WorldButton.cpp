#include "widgets/WorldButton.h"

#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Model.h"
#include "engine/PerGame.h"
#include "engine/Screen.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIHandler.h"

// The thing whose panel has just closed, and in which frame.
static PerGame<std::pair<EntityId, uint64_t>> lastClosed;

void WorldButton::IgnoreThisTap() { lastClosed = std::pair(Id(), Time::FrameNumber()); }

static Ref<WorldButton> ButtonOf(const Object& thing) {
  const Ref<WorldButton> button = thing.FindAbove<WorldButton>();
  return button && button->IsActive() && button->button ? button : Ref<WorldButton>();
}

static bool Press(const Ref<WorldButton>& button) {
  if (*lastClosed == std::pair(button.Id(), Time::FrameNumber())) return false;
  if (!FTUE_Handler::Instance()->isFTUEDone) {
    LogInfo("Click return : FTUE is running:{}", bool(FTUE_Handler::Instance()->isFTUEDone));
    return false;
  }
  Guard(button.Get(), "a tap", button->button);
  return true;
}

// What a finger met when it came down: until it leaves, the camera and what drives may have gone on. Either a sign or a
// thing, or neither, when it was only the ground.
struct Met {
  Ref<Button> sign;
  Ref<WorldButton> thing;
};
static PerGame<std::map<int, Met>> met;

static Met FindMet(Vec2 pixel) {
  // Beside an open panel no sign takes the finger by itself.
  if (const Ref<Widget> sign = Ui::At(pixel, true)) return {sign->object->FindAbove<Button>(), {}};
  const Ref<Model> model = ModelAt(pixel, [](Model& one) { return one.IsVisible() && ButtonOf(*one.object); });
  return {{}, model ? ButtonOf(*model->object) : Ref<WorldButton>()};
}

// A panel that slides out is closed already.
static bool IsPanelOpen() {
  const UIScreenController& screens = UIHandler::Instance()->GetScreenController();
  return std::ranges::any_of(screens.GetAllActiveScreens(),
                             [&](const std::string& id) { return screens.ContainAndVisible(id); });
}

// A tap beside an open panel closes it, and does nothing else where that panel leaves no room for the town.
static bool IsMeantForTown(const Touch& touch) {
  // A window has opened since the finger came down.
  if (UIHandler::IsAnyFullScreenOpen() || UIHandler::IsAnyGeneralPopupActive()) return false;
  if (!IsPanelOpen()) return true;
  // The panel stays open at the second half of the double tap that opened it.
  if (!touch.isSecond) UIHandler::Instance()->CloseAllBottomPanel();
  return Screen::IsWide() && !IsPanelOpen();
}

static void Press(const Met& tapped) {
  const auto& [sign, thing] = tapped;
  if (sign) sign->Click();
  if (sign || (thing && ButtonOf(*thing->object) == thing && Press(thing)))
    UIHandler::Instance()->PlayTapSoundAndHaptic();
}

void WorldTaps::OnFrame() {
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase == Touch::Phase::Began) {
      met->erase(touch.finger);
      if (!touch.isTaken) (*met)[touch.finger] = FindMet(touch.position);
    }
    // A drag is no tap, and neither is a finger that rests while another one zooms.
    const bool isDrag = !touch.isTaken && (touch.position - touch.start).Length() > 24 * Screen::Unit();
    if (isDrag) met->clear();
    if (!touch.IsOver()) continue;
    const auto tapped = met->extract(touch.finger);
    if (tapped && touch.phase == Touch::Phase::Ended && IsMeantForTown(touch)) Press(tapped.mapped());
  }
}

Ref<Button> WorldTaps::TapThrough(const Ref<Pin>& sign, const Ref<Component>& thing) {
  const Ref<Button> button = sign->Create<Button>(Color{0, 0, 0, 0});
  button->Fill();
  button->onClick.Add(thing.Get(), [thing] { Tap(*thing->object); });
  return button;
}

bool WorldTaps::Tap(const Object& thing) {
  const Ref<WorldButton> button = ButtonOf(thing);
  return button && Press(button);
}
