#pragma once

// Lets one promotional popup through at each start of the game, and none during a tutorial or right after it.
struct PromoPopupGate {
  static bool CanShow();
  // Answers as `CanShow` does, and a yes counts as this start's one popup.
  static bool TryConsume();
  static void ResetOnLaunch();
  // Players who have played for less than an hour are offered nothing for money.
  static bool IsPlayerNew();
  // Nothing is sold before the player has seen the chapter's introduction.
  static bool IsChapterIntroDone();
};
