#pragma once

#include "engine/Component.h"
#include "engine/PerGame.h"
#include "save/StoredValue.h"
#include "tutorials/FTUE_Data.h"

class Spotlight;

// One tutorial of the game: a list of entries, played once and for all. What it explains starts it:
//   FTUE_Handler::Instance()->ftue_PowerPlant.StartFTUE_Tutorial();
// A building does so when it is opened, in whatever way; if it can be had for nothing, the handler does. The tutorial
// then waits until the screen is free and no other tutorial plays. Entries that show an open building's lock are left
// out. When the game ends in the middle of one, the next start goes on with it. Lists stand in Tutorials.cpp; to add
// one, give FTUE_Handler a member and fill its list there.
class StepTutorial {
 public:
  // It is done when its flag is set, in the record of all tutorials or in a place of its own.
  StepTutorial(std::string ftueName_GA_Event, bool FTUE_NewDataToSave::*flag);
  StepTutorial(std::string ftueName_GA_Event, StoredFlag flag);
  StepTutorial(std::string ftueName_GA_Event, std::function<bool()> isDone, std::function<void()> setDone);
  void StartFTUE_Tutorial();
  bool IsDone() const { return isDone(); }
  // It was started and didn't end, perhaps in an earlier start of the game.
  bool IsUnderWay() const;

  std::vector<FTUE_Data> tutorialList;
  // The entry that plays now, or with which the tutorial will begin.
  int current_Tutorial = 0;
  // It was asked for and will play, as soon as the screen is free.
  Event<> onStart;
  // At its end, once the flag is set.
  Event<> onDone;

  // Only real players are led by the guide. Tests, tools and scripts that don't ask for it find a town that needs no
  // guide: each tutorial is over as soon as it starts.
  static inline PerGame<bool> arePlayed;

 private:
  Routine Play();
  Routine Watch(const FTUE_Data* entry, Ref<Spotlight> light);
  // An entry that can't be shown is logged and left out.
  Routine PlayEntry(const FTUE_Data* entry, Ref<Spotlight> light);
  void Complete();
  void SetUnderWay(bool isUnderWay) const;

  const std::string ftueName_GA_Event;
  const std::function<bool()> isDone;
  const std::function<void()> setDone;
  RoutineHandle routine;
};
