#pragma once

#include "engine/Model.h"
#include "engine/Particles.h"
#include "town/TrashPileData.h"

// The heap on a plot. It sinks as trucks take from it, and under the first ones a family waits to be found.
class View_TrashPile : public Component {
 public:
  explicit View_TrashPile(Ref<TrashPileScript> trashPileData) : trashPileData(trashPileData) {}
  void OnCreate() override;
  void Init();
  void OnFrame() override;

 private:
  void OnTruckLoadedFromPile();
  // The less trash, the less smell.
  void UpdateParticle();
  // As full as the pile was with so many tons taken from it.
  void Show(float tonsTaken);
  // The family climbs out, cheers and walks home.
  Routine StartJump();

  Ref<TrashPileScript> trashPileData;
  Ref<Model> heap;
  Ref<Particles> smoke;
  // The tons that the heap shows as taken: it follows the true number, one a second.
  float previousTruckLoaded = 0;
  bool isLerpOn = false;
};
