#pragma once

#include "engine/PerGame.h"
#include "widgets/TreasureChest.h"

// The chest of a finished pack: it jumps in, a tap opens it and shows what is inside, another one takes it.
class MissionPanel_ChestAnimation : public TreasureChest {
 public:
  // Shows the chest of the pack that waits for it, if one does and no chest is there yet.
  static void Open();

  explicit MissionPanel_ChestAnimation(int packIndex) : packIndex(packIndex) {}
  void OnCreate() override;
  void OnDestroy() override;

  // The chest has come; it was opened; it is gone.
  static inline PerGame<Event<Ref<MissionPanel_ChestAnimation>>> onAppeared;
  Event<> onOpenTapped, onClosed;
  const int packIndex;

 protected:
  void OnTap() override;

 private:
  void ShowRewards();

  bool isOpen = false;
};
