#pragma once

#include "progression/MonumentController.h"
#include "ui/BuildingPanel.h"

// What there is to know about a monument, one fact after the other: a tap or a swipe to the right brings the next one,
// a swipe to the left the one before.
class MonumentDescriptionTab : public Button {
 public:
  MonumentDescriptionTab() : Button("row", 34) {}
  void OnCreate() override;
  void OnTouch(const Touch& touch) override;
  bool Cuts() const override { return true; }
  // Shows the first of these facts, unless they are the same as before.
  void SetFacts(std::vector<std::string> facts);
  const std::string& Fact() const { return factStringData.at(size_t(currentTextIndex)); }

 private:
  void AnimateTextChange(int direction);
  void UpdateText(int direction);

  std::vector<std::string> factStringData;
  int currentTextIndex = 0;
  Ref<Text> fact;
  Ref<Row> paginationDotsHolder;
  std::vector<Ref<Surface>> activeDots;
};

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
  Ref<Monument> monument;
  Ref<MonumentDescriptionTab> description;
  std::array<Tab, 2> tabs;
};
