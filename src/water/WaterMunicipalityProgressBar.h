#pragma once

#include "engine/Widget.h"

// The way to a clean river, with a mark for each gift. A tap shows them all.
class WaterMunicipalityProgressBar : public Button {
 public:
  WaterMunicipalityProgressBar() : Button("row", 34) { Thick(0).SetSize({924, 176}); }
  void OnCreate() override;

 private:
  void CollectTrash();

  Ref<Text> title, totalCollectedTonText;
  Ref<Gauge> mySlider;
  std::vector<Ref<Surface>> giftRewardList;
  Ref<Image> nextGift;
  Ref<Button> collectButton;
};
