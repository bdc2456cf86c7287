#pragma once

#include "engine/Model.h"
#include "engine/Particles.h"
#include "town/TrashPileData.h"

class Person;

// The heap before a house. It sinks as trucks take from it; on the first ones a family is stuck until it is gone.
class View_TrashPile : public Component {
 public:
  explicit View_TrashPile(Ref<TrashPileScript> trashPileData) : trashPileData(trashPileData) {}
  void OnCreate() override;
  void Init();
  void OnFrame() override;

 private:
  void OnTruckLoadedFromPile();
  // The less trash, the less smell and the fewer bees.
  void UpdateParticle();
  // Shows the heap as it looks when that many tons have been taken.
  void Show(float tonsTaken);
  void AddFamily();
  void CallForHelp();
  // The family jumps down from the pile and waves.
  static Routine StartJump(Ref<TrashPileScript> pile, std::vector<Ref<Person>> family);

  Ref<TrashPileScript> trashPileData;
  Ref<Model> heap;
  std::vector<Ref<Particles>> smokeAndBees;
  std::vector<Ref<Person>> family;
  int calls = 0;
  // The tons that the heap shows as taken: it follows the true number while bag after bag flies off.
  float previousTruckLoaded = 0;
  bool isLerpOn = false;
};
