#pragma once

#include "engine/GroundBox.h"
#include "engine/Model.h"
#include "engine/Random.h"

// Animals on a pasture. Each grazes for a while, then looks up and goes a few steps on.
class Herd : public Component {
 public:
  Herd(std::string model, int count, const GroundBox& area) : model(std::move(model)), count(count), area(area) {}
  void OnCreate() override;

 private:
  Routine Graze(int number);

  const std::string model;
  const int count;
  const GroundBox area;
  // Random numbers of their own, so that the rest of the game plays the same with and without animals.
  Random random{1};
};
