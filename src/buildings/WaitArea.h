#pragma once

#include "engine/Model.h"

// Goods that lie in one place, in rows and layers: as many as there are, up to those that find room.
class ConversionFac_WaitArea : public Component {
 public:
  // Each layer has two rows of so many columns. Each piece is turned by up to "crooked" degrees: bags lie less tidily
  // than pallets.
  ConversionFac_WaitArea(std::string model, int columns, int layers, float distance = 2.1f, float crooked = 20)
      : model(std::move(model)), columns(columns), layers(layers), distance(distance), crooked(crooked) {}
  // Shows so many pieces. If that is one more than before, the new one drops into its place.
  void Show(int count);

 private:
  const std::string model;
  const int columns, layers;
  const float distance;
  const float crooked;
  std::vector<Ref<Model>> goods;
};
