#pragma once

#include "engine/Model.h"

// Things that ride along a conveyor: so many parts of a model, "ride1", "ride2" and so on, move along their z and begin
// anew. A wheel turns with them if there is one.
class Belt : public Component {
 public:
  struct Rules {
    float length;
    std::string thing = "ride";
    int things = 4;
    std::string wheel{};
  };
  Belt(const Ref<Model>& model, const Rules& rules);
  // So many times as fast as at first; 0 stops it.
  void Run(float times) { speed = times; }
  void OnFrame() override;
  void OnSeen() override;

 private:
  const float length;
  std::vector<ModelPart> things;
  ModelPart wheel;
  float speed = 0, way = 0;
};
