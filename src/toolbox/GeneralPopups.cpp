/*
 * Builds the popups that only inform and shows the short questions. The kinds without interaction
 * extend the base Fill step by step. The loading screen keeps its popup in one reference shared by
 * show and hide, so at most one is tracked.
 */
#include "toolbox/GeneralPopups.h"

#include "ui/UIHandler.h"

void PopupWithoutInteraction::Fill() {
  GeneralPopupWithDynamicText::Fill();
  // Comes after the base Fill, so nothing done there can show the button again.
  window->closeButton->Hide();
}

void PopupWithProgressbar::Fill() {
  window->content->Create<Text>("<icon=" + icon + ">", 150)->Align(0.5f);
  PopupWithoutInteraction::Fill();
  progressbar = window->content->Create<ProgressBarToText>();
  progressbar->SetSize({900, 64});
  progressbar->SetProgress(fillAmount);
}

// May be called before Fill: the value is kept and applied once the bar is made.
void PopupWithProgressbar::UpdateView(float next) {
  fillAmount = next;
  if (progressbar) progressbar->SetProgress(next);
}

using Buttons = std::vector<GeneralPopupWithDynamicText::ButtonAction>;

Ref<AbstractPopup> MyPopUP::Display(const std::string& message, std::function<void()> ok) {
  return UIHandler::DisplayPopup<GeneralPopupWithDynamicText>(Tr("common", "question"), message,
                                                              Buttons{{Tr("common", "ok"), std::move(ok)}});
}

Ref<AbstractPopup> MyPopUP::Display(const std::string& message, std::function<void()> yes, std::function<void()> no) {
  return UIHandler::DisplayPopup<GeneralPopupWithDynamicText>(
      Tr("common", "question"), message,
      Buttons{{Tr("common", "yes"), std::move(yes)}, {Tr("common", "no"), std::move(no), "red"}});
}

static Ref<PopupWithoutInteraction> loading;

void LoadingScreen::ShowLoadingScreen(const std::string& message) {
  // The reference is about to be replaced, after which the former popup could no longer be hidden
  // from here.
  HideLoadingScreen();
  loading = UIHandler::DisplayPopup<PopupWithoutInteraction>(Tr("common", "wait"), message);
}

void LoadingScreen::HideLoadingScreen() {
  if (loading) loading->Hide();
}
