#pragma once

#include "engine/GroundBox.h"
#include "engine/Model.h"

// A pig on the lawn across the street from the municipality leads to the piggy bank, and is golden while one is full.
// It stands there also while there is none: then it tells when the next one comes.
class PiggyMonument : public Component {
 public:
  void OnCreate() override;
  // Where nothing else may stand.
  static GroundBox Ground();

 private:
  void PutUp();

  Ref<Model> pig;
};
