#pragma once

#include "engine/Event.h"

struct FTUE_NewDataToSave;

// One tutorial of the game: started by the module it explains, over once and for all when its flag is set. Its pictures
// and words aren't made yet, so it is over as soon as it starts.
class StepTutorial {
 public:
  explicit StepTutorial(bool FTUE_NewDataToSave::*flag) : flag(flag) {}
  void StartFTUE_Tutorial();

  // The entry to begin with: a module that was unlocked by hand skips those that show how.
  int current_Tutorial = 0;
  // At its end, once the flag is stored.
  Event<> onDone;

 private:
  bool FTUE_NewDataToSave::*const flag;
};
