#include "progression/LearnMoonstones.h"

#include "economy/DataStructure.h"
#include "progression/MonumentController.h"
#include "progression/MoonStoneController.h"
#include "tutorials/TutorialEntries.h"

using E = TutorialEntries;
using Expression = TypeOfExpression;

static Ref<Monument> FirstMonument() {
  const Ref<MonumentController> monuments = MonumentController::Instance();
  monuments->FirstLookWhenStartFTUE();
  return monuments->monuments.at(0);
}
static void LookAtMonument() { FirstMonument()->FocusOnThisArea(); }

// A player who has left in the middle of the lesson may have his stone already, or have spent it.
static bool HasStone() {
  return DataStructure::Instance()->moonStone() >= 1 ||
         MonumentController::Instance()->IsMonumentUnlocked(MonumentType::BrandenburgGate);
}

std::vector<FTUE_Data> LearnMoonstones() {
  const auto fall = [] {
    const Ref<MoonStoneController> stones = MoonStoneController::Instance();
    E::LookAt(stones->GetMoonStonePointForFTUE(), 40);
    stones->GenerateForMoonStoneForFTUE();
  };
  const auto stone = [] {
    const auto& stones = MoonStoneController::Instance()->currentMoonStone;
    return stones.empty() ? Ref<Component>() : Ref<Component>(stones[0]->worldButton);
  };
  // The monument, a gate, comes down from the sky. The guide says nothing until it has been admired.
  FTUE_Data praise = E::Say("monument_2", Expression::Excited, &LookAtMonument);
  praise.delayTime = 4;
  return {
      // The player sees the stone fall, and glow for a while.
      {.localizedString = "moonstone_1",
       .typeOfExpression = Expression::Scared,
       .prepare = fall,
       .delayTime = 4.8f,
       .isOver = &HasStone},
      {.localizedString = "moonstone_2", .typeOfExpression = Expression::Excited, .light = stone, .isOver = &HasStone},
      {.localizedString = "monument_1",
       .typeOfExpression = Expression::Happy,
       .prepare = &LookAtMonument,
       .delayTime = 1.5f,
       .light = [] { return Ref<Component>(FirstMonument()->lock->lockedObject->unlockButton); },
       .isOver = [] { return FirstMonument()->GetCurrentLevel() > 0; }},
      std::move(praise),
  };
}
