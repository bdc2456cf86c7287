#pragma once

#include "engine/Model.h"
#include "engine/Widget.h"
#include "town/IndiHousingData.h"
#include "ui/WorldButton.h"
#include "ui/WorldSign.h"

// What one sees of a house: it gets lovelier with each goal of its earning level, its bin fills, and an arrow tells
// that the player can afford to improve it.
class View_IndiHousing : public Component {
 public:
  explicit View_IndiHousing(Ref<IndiHousingData> data) : HousingData(data) {}
  void OnCreate() override;
  // The house starts to work.
  void Init();
  void FocusOnThisArea();
  void DoOnClickOnThisHouse();

  // As it looks now.
  std::string ModelName() const;
  // Where floating texts rise.
  Ref<Component> arrowOnHome() const { return house; }
  // The bin, once there is one.
  Ref<Component> trashRef() const { return bin; }
  Ref<IndiHousingData> HousingData;
  Ref<WorldButton> worldButton;

 private:
  int Stage() const;
  void ShowStage();
  void ShowBin();
  void ShowPower(bool isCut);
  void RefreshArrow();
  void StartHumanOnTimeComplete();
  Vec3 At(Vec3 offset) const;

  Ref<Model> house, bin;
  WorldSign arrow{"upgrade", 19, 64}, electricSymbolOnHome{"power_off", 19, 92};
  int shownStage = -1;
};
