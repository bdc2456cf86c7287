#pragma once

#include "engine/Component.h"

// The player's account as the game meets it. While accounts are off there is nothing to bring up to date at the start.
class SyncUIView : public Component {
 public:
  void OnFirstFrame() override { onReady.Raise(); }
  Event<> onReady;
};

// Asks for an upload when something worth keeping happened; nobody listens while accounts are off.
class SyncTrigger : public Component {};
