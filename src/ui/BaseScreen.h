#pragma once

#include "ui/TOPHUD.h"
#include "ui/UIWindow.h"

// A full screen, such as the store or the orders of a hub. UIManager makes it when it is first wanted and keeps it:
//   UIManager::GetScreen<StoreScreenView>()->Display();
class BaseScreen : public UIWindow {
 public:
  explicit BaseScreen(const Transition& transition = PopUpScreenAnimation) : UIWindow(transition) {}

  void Display(std::function<void()> done = {});
  void Hide(std::function<void()> done = {});
  // Destroys the screen once it is hidden: the next time it is made anew.
  void HideAndDestroy();
  // Whether the screen is on its way out and won't come back.
  bool IsGone() const { return isForOnce && IsLeaving(); }
  bool IsScreenActive() const { return IsShown(); }

  // For the code that opens the screen.
  std::function<void(BaseScreen&)> onScreenDisplayed, onScreenHide;

 protected:
  // Brings the content up to date, each time before it is seen.
  virtual void PrepareForInAnimation() {}
  virtual void PrepareForOutAnimation() {}
  virtual void AfterScreenInAnimationCompleted();
  virtual void AfterScreenOutAnimationCompleted();
  void OnClickClose() override { Hide(); }
  // For the constructor of a screen where one pays: the balances stand above it.
  void ShowBalances() { showsBalances = true; }
  // For the constructor of a screen that is made anew each time it is opened.
  void ShowOnce() { isForOnce = true; }

 private:
  bool showsBalances = false, isForOnce = false;
  std::optional<RaisedTopHUD> balances;
};
