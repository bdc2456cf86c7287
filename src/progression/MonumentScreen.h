#pragma once

#include "progression/MonumentController.h"
#include "ui/BuildingPanel.h"

// A monument's panel: what there is to know about it, and what its visitors have left.
class MonumentScreen : public BuildingPanel {
 public:
  static void Open(const Ref<Monument>& monument);
  std::string screenTitle() const override { return "MonumentScreen"; }

 protected:
  void Fill() override;
  void Refresh() override;
  void OnOpened() override { Refresh(); }
  Ref<TownBuilding> Home() const override { return monument; }

 private:
  struct Tab {
    Ref<InfoRow> row;
    Ref<Gauge> bar;
    Ref<Button> collect;
    Ref<Text> label;
  };
  void ShowFact(int next);

  Ref<Monument> monument;
  Ref<Text> fact, dots;
  int currentTextIndex = 0;
  std::array<Tab, 2> tabs;
};
