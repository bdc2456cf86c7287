#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Enum.h"
#include "engine/Widget.h"
#include "ui/AbstractPopup.h"

ENUM(TaapingHandSide, RightSide, LeftSide)

class BottomHUD;
class BuildingPanel;
class HudCorners;
class TOPHUD;

// The hub of everything flat in the game scene: the two bars, the panels, and what a touch feels like.
class UIHandler : public SingletonBaseController<UIHandler>, public ISingleton {
 public:
  void OnCreate() override;
  void OnLateFrame() override;

  UIScreenController& GetScreenController() { return screenController; }
  bool IsAnyBottomPanelOpen() const { return !screenController.IsAllScreenOff(); }
  // By the name of its class.
  void Open(const std::string& screenId);
  void OpenHousePanel(int houseId);
  // All but this one, and the bottom bar makes room.
  void CloseAllPanel(const BuildingPanel* except = nullptr);
  void OnPanelClosed();

  // Makes a popup and shows it: DisplayPopup<RewardPopup>(reward). Its owner may still add what happens when it closes.
  template <class T, class... Args>
  static Ref<T> DisplayPopup(Args&&... args) {
    const Ref<T> popup = Ui::Root(Layer::Popups).Create<T>(std::forward<Args>(args)...);
    popup->Display();
    return popup;
  }

  void PlayTapSoundAndHaptic();
  void PlayUpgradeEffect(const Ref<Widget>& button);
  // A hand that taps the button for some seconds, from its right or, mirrored, from its left. There is only one.
  void PlayTappingHandOnButton(const Ref<Widget>& button, TaapingHandSide side = TaapingHandSide::RightSide);
  void DestroyTappinghand();
  // Rings around what the player looks for.
  void PlayHighlightAnim(const Ref<Widget>& widget);
  // Taps that were meant for what lay there before a popup came.
  void BlockPopupInputBriefly(float seconds);

  Ref<TOPHUD> topHUD;
  Ref<BottomHUD> bottomHUD;
  Ref<HudCorners> corners;

 private:
  UIScreenController screenController;
  Ref<Image> hand;
};
