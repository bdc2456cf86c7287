#pragma once

#include "engine/Animator.h"
#include "engine/GroundBox.h"

// A pig on the lawn across the street from the municipality leads to the piggy bank. It sleeps when that does, and
// while that is full it is golden and shakes. It stands there also while there is none: then it tells when the next one
// comes.
class PiggyMonument : public Component {
 public:
  void OnCreate() override;
  // Where nothing else may stand.
  static GroundBox Ground();

 private:
  void PutUp();

  Ref<Model> pig;
  Ref<Animator> animator;
};
