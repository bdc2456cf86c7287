#pragma once

#include "core/DebugAction.h"
#include "core/GameVersionInfoManager.h"
#include "engine/Widget.h"
#include "services/ZorrimAGSEventsHandler.h"

// The game's version and the player's id. Where the developers' tools are built in, ten seconds of holding it open or
// close them.
class SpecialDebugModeToggleButtonView : public Text {
 public:
  SpecialDebugModeToggleButtonView() : Text("", 32) { ShowVersion(); }
  void ShowVersion() {
    const std::string& player = ZorrimAGSEventsHandler::playerId;
    SetColor(Theme::Get("text soft"));
    Set(GameVersionInfoManager::versionInfo().ToString() + (player.empty() ? "" : "\n" + player));
  }
  bool TakesTouch() const override { return true; }
  void OnTouch(const Touch& touch) override { isPressed = !touch.IsOver() && Area().Contains(touch.position); }
  void OnFrame() override {
    const float before = currentTime;
    currentTime = isPressed ? currentTime + Time::Frame() : 0;
    const bool isDue = before <= targetTime && currentTime > targetTime;
    if (isDue) DebugAction::SetDebugModeEnable(!DebugAction::IS_GAME_DEBUG_MODE_ENABLE);
  }

 private:
  static constexpr float targetTime = 10;
  bool isPressed = false;
  float currentTime = 0;
};
