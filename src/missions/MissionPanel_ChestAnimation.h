#pragma once

#include "engine/Widget.h"

// The chest of a finished pack: it jumps in, a tap opens it and shows what is inside, another one takes it.
class MissionPanel_ChestAnimation : public Widget {
 public:
  // For the pack that waits for it, if one does and no chest is there yet.
  static void Open();

  explicit MissionPanel_ChestAnimation(int packIndex) : packIndex(packIndex) {}
  void OnCreate() override;
  bool TakesTouch() const override { return true; }

  // For those who have something to say about it: it was opened, and it is gone.
  Event<> onOpenTapped, onClosed;

 private:
  void GoOn();
  void ShowRewards();

  const int packIndex;
  int currentStep = 0;
  Ref<Button> tapToContinueButton;
  Ref<Image> chest;
  Ref<Surface> glow;
  Ref<Text> hint;
};
