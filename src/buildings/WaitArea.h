#pragma once

#include "engine/Model.h"

// Goods that lie in one place, in rows and layers: as many as there are, up to those that find room.
class ConversionFac_WaitArea : public Component {
 public:
  // So many side by side, and so many layers of two rows. Bags lie as they fall; pallets are put down with more care.
  ConversionFac_WaitArea(std::string model, int columns, int layers, float distance = 2.1f, float crooked = 20)
      : model(std::move(model)), columns(columns), layers(layers), distance(distance), crooked(crooked) {}
  // A new one drops into its place.
  void Show(int count);

 private:
  const std::string model;
  const int columns, layers;
  const float distance;
  // Degrees.
  const float crooked;
  std::vector<Ref<Model>> goods;
};
