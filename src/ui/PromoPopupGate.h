#pragma once

// Lets one promotional popup through at each start of the game, and none during a tutorial or right after it.
struct PromoPopupGate {
  static bool CanShow();
  // The same, and takes the turn when it is free.
  static bool TryConsume();
  static void ResetOnLaunch();
  // Who has played for less than an hour is offered nothing for money.
  static bool IsPlayerNew();
  // What the chapter begins with comes before anything that sells.
  static bool IsChapterIntroDone();
};
