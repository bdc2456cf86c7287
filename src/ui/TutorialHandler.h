#pragma once

#include "engine/Enum.h"
#include "engine/ModelView.h"

// What a short message may be about; its text stands under this name in the table "hints".
ENUM(TutorialType, None, TruckGeneratePoint, Houses, Separation, Landfill, Recycling, BottleFactory, CardBoardFActory,
     GlassFactory, NotEnoughMoney, NotEnoughGems, VideoNotAvailable, ManagerUnlockAt_50_Trucks,
     MinigameCoolDownTimerRunning, MinigameUnlock, UnlockSuperMarket, CleanDump, CleanDumpWithName)

struct TutorialHandler {
  // A short message high on the screen, gone after a moment. The text is what its {0} stands for.
  static void UpgradeTutorial(TutorialType type, const std::string& text = {});
  // A message that matters more: it stays until the player has read it and touches anything, or the guide begins to
  // speak.
  static void TellUntilRead(const std::string& text);
  // The same from the guide himself.
  static void LetGuideTell(const std::string& text);
  // His portrait, at the lower left of what he says.
  static Ref<ModelView> AddGuide(Widget& words, float size, float left = 0);
};
