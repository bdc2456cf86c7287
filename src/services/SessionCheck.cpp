/*
 * Turns scene creation and pauses into session calls; a flag shared by all instances lets only the
 * first one created open a session.
 */
#include "services/SessionCheck.h"

#include "core/GameManager.h"
#include "engine/PerGame.h"

static PerGame<bool> isGameOpenedFlag;

void SessionCheck::OnCreate() {
  if (!isGameOpenedFlag) GameManager::Instance()->StartSession("session_open");
  isGameOpenedFlag = true;
}

void SessionCheck::OnPause(bool paused) {
  if (paused) {
    isAwakeCall = false;
    GameManager::Instance()->SessionEnd();
  } else if (isAwakeCall) {
    // No pause has come yet, so this starts no second session.
    LogInfo("Back From Back Ground Test : session_open");
  } else {
    LogInfo("Back From Back Ground");
    GameManager::Instance()->StartSession("return_from_background");
  }
}
