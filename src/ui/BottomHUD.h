#pragma once

#include "engine/Widget.h"

// The bar with the buttons that open panels. It makes room for an open one.
class BottomHUD : public Component {
 public:
  void OnCreate() override;
  void SetOpen(bool open);

 private:
  void AddButton(const std::string& icon, const std::string& key, const char* color, std::function<void()> open);
  Ref<Surface> bar;
  Ref<Row> buttons;
  bool isOpen = true;
};
