#pragma once

#include "engine/Model.h"

// The parts "extra1", "extra2" and so on of a building's model, each of which comes with a level of the building.
class FactoryVisualUpgrade : public Component {
 public:
  FactoryVisualUpgrade(Ref<Model> building, std::vector<int> levels) : building(building), levels(std::move(levels)) {}
  // Shows the parts that the building has at this level already.
  void InitVisual(int level);
  // Lets the parts that the new level brings drop into their places.
  void SetFactoryUpgrade(int level);

 private:
  ModelPart Part(size_t index) { return building->Part("extra" + std::to_string(index + 1)); }
  const Ref<Model> building;
  const std::vector<int> levels;
  size_t shown = 0;
};
