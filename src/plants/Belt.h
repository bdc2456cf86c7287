#pragma once

#include "engine/Model.h"

// Things that ride along a conveyor, and the wheel that drives it: the parts "ride1", "ride2" and so on of a model move
// along their z and begin anew, and "wheel" turns.
class Belt : public Component {
 public:
  Belt(Ref<Model> model, float length) : model(model), length(length) {}
  void SetRunning(bool runs) { isRunning = runs; }
  void OnFrame() override;

 private:
  const Ref<Model> model;
  const float length;
  bool isRunning = false;
  float way = 0;
};
