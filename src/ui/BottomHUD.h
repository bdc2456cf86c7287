#pragma once

#include "engine/Widget.h"

// The bar with the buttons that open panels. It makes room for an open one.
class BottomHUD : public Component {
 public:
  void OnCreate() override;
  void SetOpen(bool open);
  // One more, for those who have something to open: its label stands in the table "common" under the key, which is also its name.
  Ref<Button> AddButton(const std::string& icon, const std::string& key, const char* color, std::function<void()> open);

 private:
  Ref<Surface> bar;
  Ref<Row> buttons;
  bool isOpen = true;
};
