#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Enum.h"
#include "engine/Widget.h"
#include "ui/AbstractPopup.h"

ENUM(TaapingHandSide, RightSide, LeftSide)

class BottomHUD;
class BuildingPanel;
class HudCorners;
class TOPHUD;

// The hub of everything flat in the game scene: the two bars, the panels, and what a touch feels like.
class UIHandler : public SingletonBaseController<UIHandler> {
 public:
  void OnCreate() override;
  void OnLateFrame() override;

  UIScreenController& GetScreenController() { return screenController; }
  bool IsAnyBottomPanelOpen() const { return !screenController.IsAllScreenOff(); }
  static bool IsAnyFullScreenOpen();
  // Whether a popup is open, or a page that fills the screen without being a window, such as a chest.
  static bool IsAnyGeneralPopupActive();
  // Whether the player touches, reads or learns something: what wants attention waits.
  static bool IsPlayerBusy(bool canIgnoreScreens = false);
  // Waits until the player has been idle for so long. Open screens count as busy for `ignoreScreensAfter` seconds only.
  static Routine WaitUntilIdle(float seconds, float ignoreScreensAfter = std::numeric_limits<float>::infinity());
  // For when the player was led to something on request: nothing else comes up for a while.
  static void LetPlayerLook();
  // Shows a building's panel: UIHandler::Open<TruckUIPanel>().
  template <class T>
  static void Open() {
    Instance()->OpenByName(ClassName(typeid(T)));
  }
  // For names that come from data.
  void OpenByName(const std::string& screenId);
  // Notes which panel was opened last, for `OnClickOnFactoryButton`.
  void UpdateCurrentSelectedPanel(const std::string& screenId);
  // Opens the panel of the plant that the player opened last, or else the dump yard's.
  void OnClickOnFactoryButton();
  // Closes all panels but this one, and full screens, too. The bottom bar makes room for the one that stays.
  void CloseAllPanel(const BuildingPanel* except = nullptr);
  void OnPanelClosed();
  // For a tap beside an open panel, unless it has only just opened.
  void CloseAllBottomPanel();

  // Makes a popup and shows it: DisplayPopup<PopulationPopupView>(family). Its maker may add what follows its end.
  template <class T, class... Args>
  static Ref<T> DisplayPopup(Args&&... args) {
    const Ref<T> popup = Ui::Root(Layer::Popups).Create<T>(std::forward<Args>(args)...);
    popup->Display();
    return popup;
  }

  void PlayTapSoundAndHaptic();
  void PlayUpgradeEffect(const Ref<Widget>& button, Currency paid = Currency::Money);
  // A hand that taps the button for some seconds, from its right or, mirrored, from its left. There is only one.
  void PlayTappingHandOnButton(const Ref<Widget>& button, TaapingHandSide side = TaapingHandSide::RightSide);
  void DestroyTappinghand();
  bool IsHandShown() const { return bool(hand); }
  // Where a widget or a thing of the world is on the screen, in units from its middle: At({0.5f, 0.5f}, point, size)
  // stands there.
  static Vec2 GetWorldToViewPortPoint(const Ref<Component>& place);
  // Rings around what the player looks for.
  void PlayHighlightAnim(const Ref<Widget>& widget);
  // Ignores taps that were meant for what lay there before a popup came.
  void BlockPopupInputBriefly(float seconds);

  Ref<TOPHUD> topHUD;
  Ref<BottomHUD> bottomHUD;
  Ref<HudCorners> corners;
  std::string currentSelectedScreen, previousScreenOpen;

 private:
  UIScreenController screenController;
  double panelOpenedAt = 0;
  Ref<Image> hand;
};
