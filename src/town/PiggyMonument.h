#pragma once

#include "engine/Animator.h"
#include "engine/GroundBox.h"

// A pig on the lawn across the street from the municipality: a tap on it opens the piggy bank. It sleeps while the bank
// does, and is golden and shakes while the bank is full. It also stands there while there is no bank: then a tap tells
// when the next one comes.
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
