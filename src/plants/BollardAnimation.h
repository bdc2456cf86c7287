#pragma once

#include "engine/Model.h"

// A gate of bollards that sink into the ground to let a truck through. Their lights tell from afar whether it is open.
class BollardAnimation : public Component {
 public:
  // `width` is across the way that the object faces.
  explicit BollardAnimation(float width) : width(width) {}
  void OnCreate() override;
  void OpenGate() { MoveBollards(yOpenPosi, Color{0, 255, 0, 255}); }
  void CloseGate() { MoveBollards(yClosePosi, Color{255, 0, 0, 255}); }

  std::vector<Ref<Model>> listOfbollard;
  // The bollards' height when the gate is open and when it's closed, and the seconds from one to the other.
  float yOpenPosi = -1.5f, yClosePosi = 0;
  float time = 2;
  float lastTimeAnimationPlay_time = 0;

 private:
  void MoveBollards(float height, Color light);
  const float width;
};
