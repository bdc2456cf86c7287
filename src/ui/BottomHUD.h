#pragma once

#include "ui/UIManager.h"

// The bar with the buttons that open panels. It slides away while a panel is open.
class BottomHUD : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;
  void SetOpen(bool open);
  // Adds a button that opens something. Its label stands in the table "common" under the key, which is also the
  // button's name.
  Ref<Button> AddButton(const std::string& icon, const std::string& key, const char* color, std::function<void()> open);
  // Tutorials reveal the bar piece by piece. A chapter may lack the button.
  void ShowButton(const std::string& key, bool show);
  // For the hubs' buttons: opens a hub's orders, with the camera on the hub behind them.
  template <class T>
  static void OpenOrderScreen(const Ref<Component>& hub) {
    FocusOn(hub);
    UIManager::GetScreen<T>()->Display();
  }

 private:
  static void FocusOn(const Ref<Component>& hub);
  void ShareRoom();
  bool IsPushedOn() const;
  Ref<Surface> bar;
  Ref<Scroll> scroll;
  Ref<Row> buttons;
  Ref<Button> more;
  Ref<Image> moreArrow;
  float windowWidth = 0;  // in units
  bool isOpen = true;
};
