#include "ui/GamePauseLogic.h"

void GamePauseLogic::OnCreate() {
  gameStatusTMP = Create<Text>("", Theme::Size("label"), Theme::Get("text light"));
  gameStatusTMP->Bold().Align(0.5f).Fill();
  onClick.Add(this, &GamePauseLogic::ChangeStatus);
  Show();
}

void GamePauseLogic::ChangeStatus() {
  isGamePause = !isGamePause;
  Show();
}

void GamePauseLogic::Show() {
  isGamePause ? DoGamePause() : DoGamePlay();
  gameStatusTMP->Set(isGamePause ? "Play" : "Pause");
}
