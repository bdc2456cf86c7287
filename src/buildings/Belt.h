#pragma once

#include "engine/Model.h"

// Moves the parts "ride1", "ride2" and so on of a model along a conveyor, over and over. If the rules name a wheel, it
// turns with them.
class Belt : public Component {
 public:
  struct Rules {
    float length;
    std::string thing = "ride";
    int things = 4;
    std::string wheel{};
  };
  Belt(const Ref<Model>& model, const Rules& rules);
  // Sets the belt's speed: 1 is the usual one, 0 stops it.
  void Run(float times) { speed = times; }
  void OnFrame() override;
  void OnSeen() override;

 private:
  const float length;
  std::vector<ModelPart> things;
  ModelPart wheel;
  float speed = 0, way = 0;
};
