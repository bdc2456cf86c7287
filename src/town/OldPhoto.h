#pragma once

#include "engine/Component.h"
#include "save/StoredValue.h"

// What the guide never told: with each landmark that is dug out of the trash he tells a little more of it. It begins
// with the pieces of a photo, and leads to a fair.
class OldPhoto : public Component {
 public:
  void OnCreate() override { Start(TellOn()); }
  // All pieces are found. From then on everything that comes over night is for the fair.
  static bool IsWhole() { return told >= pieces; }
  // What he told last, for those who didn't hear it; "" before he begins.
  static std::string Latest();

 private:
  Routine TellOn();
  // "" as long as there is nothing new.
  static std::string Next();
  static constexpr int pieces = 8;
  static constexpr StoredValue<int> told{"old_town", "old_photo_told"};
  static constexpr StoredFlag isPlanTold{"old_town", "old_photo_plan_told"},
      isFairTold{"old_town", "old_photo_fair_told"};
};
