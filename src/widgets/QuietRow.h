#pragma once

#include "widgets/WindowFrame.h"

// Something for real money that stands among what the town's own money buys: one quiet line, until somebody taps it and
// reads on.
class QuietRow : public InfoRow {
 public:
  using InfoRow::InfoRow;
  void OnCreate() override;
  // Each time that the panel opens, the row is quiet again.
  void OnEnable() override;
  Vec2 Wanted() override;
  void Unfold(bool isWanted = true);
  bool IsUnfolded() const { return !line->IsShown(); }
  Event<> onUnfolded;

 private:
  Ref<Button> line;
};
