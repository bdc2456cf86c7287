#pragma once

#include "engine/Widget.h"

// The way to a clean river: a gift waits at each stop. A tap shows them all.
class WaterMunicipalityProgressBar : public Button {
 public:
  WaterMunicipalityProgressBar() : Button("row", 34) { Thick(0).SetSize({924, 176}); }
  void OnCreate() override;

 private:
  void CollectTrash();

  Ref<Text> title, totalCollectedTonText;
  Ref<Gauge> mySlider;
  std::vector<Ref<Image>> giftRewardList;
  Ref<Button> collectButton;
};
