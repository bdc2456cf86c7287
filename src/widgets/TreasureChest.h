#pragma once

#include "engine/Widget.h"

// A chest that fills the screen: it jumps in and hops until a tap opens it.
class TreasureChest : public Widget {
 public:
  void OnCreate() override;
  void OnDestroy() override;
  bool TakesTouch() const override { return true; }

 protected:
  // Called for each tap that the chest has asked for.
  virtual void OnTap() = 0;
  // Asks for a tap with these words, after so many seconds.
  void AskForTap(float seconds, const std::string& words);
  void JumpIn();
  // The chest opens again for each thing in it.
  void Open();
  // A card jumps out of the chest to its place, in units from the middle.
  Ref<Surface> JumpOut(Vec2 place, Vec2 size, float delay);

 private:
  Ref<Button> page;
  Ref<Surface> glow;
  Ref<Image> chest;
  Ref<Text> hint;
};
