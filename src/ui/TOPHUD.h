#pragma once

#include "engine/Widget.h"

// The balances at the top of the screen. A number that grows gives a little jump.
class TOPHUD : public Component {
 public:
  void OnCreate() override;
  Ref<Widget> cashTarget, gemTarget;
  void SetShownAll(bool shown) { bar->SetShown(shown); }

 private:
  Ref<Widget> AddBalance(const std::string& icon, const std::string& name, Observable<std::string>& text, float width);
  Ref<Row> bar;
};
