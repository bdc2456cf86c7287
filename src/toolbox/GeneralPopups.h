#pragma once

#include "toolbox/SpareWidgets.h"
#include "ui/AbstractPopup.h"

// Says something that the player can't answer or close: whoever shows it hides it.
class PopupWithoutInteraction : public GeneralPopupWithDynamicText {
 public:
  PopupWithoutInteraction(std::string title, std::string message)
      : GeneralPopupWithDynamicText(std::move(title), std::move(message), {}) {}

 protected:
  void Fill() override;
};

// Tells how much of some work is done. The player can't close it.
class PopupWithProgressbar : public PopupWithoutInteraction {
 public:
  PopupWithProgressbar(std::string title, std::string message, std::string icon)
      : PopupWithoutInteraction(std::move(title), std::move(message)), icon(std::move(icon)) {}
  void UpdateView(float fillAmount);

 protected:
  void Fill() override;

 private:
  const std::string icon;
  float fillAmount = 0;
  Ref<ProgressBarToText> progressbar;
};

// Short questions, answered by OK or by yes and no.
struct MyPopUP {
  static Ref<AbstractPopup> Display(const std::string& message, std::function<void()> ok = {});
  static Ref<AbstractPopup> Display(const std::string& message, std::function<void()> yes, std::function<void()> no);
};

// Covers the game while it can't be used.
struct LoadingScreen {
  static void ShowLoadingScreen(const std::string& message);
  static void HideLoadingScreen();
};
