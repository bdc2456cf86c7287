#pragma once

#include "engine/Model.h"

// Goods that lie in one place, in rows and layers: as many as there are, up to those that find room.
class ConversionFac_WaitArea : public Component {
 public:
  // So many side by side, and so many layers of two rows.
  ConversionFac_WaitArea(std::string model, int columns, int layers, float distance = 2.1f)
      : model(std::move(model)), columns(columns), layers(layers), distance(distance) {}
  // A new one drops into its place.
  void Show(int count);

 private:
  const std::string model;
  const int columns, layers;
  const float distance;
  std::vector<Ref<Model>> goods;
};
