#pragma once

#include "engine/Component.h"
#include "save/StoredValue.h"

// What the guide never told: with each landmark that is dug out of the trash he tells a little more of it. It begins
// with the pieces of a photo.
class OldPhoto : public Component {
 public:
  void OnCreate() override { Start(TellOn()); }

 private:
  Routine TellOn();
  const StoredValue<int> told{"old_town", "old_photo_told"};
};
