#pragma once

#include "depot/NewTruckHandler.h"
#include "engine/Particles.h"
#include "names/DistractionType.h"
#include "traffic/BaseTruck.h"

class IncidentSign;
class IndiHousingData;
class TrashPileScript;
class TruckDriver;
class WorldButton;

// A garbage truck of the depot. It fetches a load from a bin or a pile, is paid for it there, brings it to the dump
// yard, is paid again, and earns a little for coming home. Before a full yard it waits.
class Town_TruckType_1 : public BaseTruck {
 public:
  Town_TruckType_1(TruckModel model, int index);
  void OnCreate() override;

  void SetTrashBinDataAndStart(Ref<IndiHousingData> house);
  void GetPileDataAndStart(Ref<TrashPileScript> pile);
  // Called when there is nothing to fetch: the truck drives out and waits there for work.
  void GoAndWait();
  void DisableAndAddToQueue();

  TruckDataForSave SaveTruckPositionData() const;
  // Goes on with a saved trip; false when that can't be.
  bool Restore(const TruckDataForSave& saved);

  // The driver dozes off on the way, or the truck breaks down while it loads. It stands until the player taps it, and a
  // repair takes some seconds.
  bool CanBeDistracted(DistractionType type) const;
  void StartSleepingAnimation() { Halt(DistractionType::TruckDriverSleep); }
  void TruckBeakDown() { Halt(DistractionType::TruckBreakDown); }

  const TruckModel truckModel;
  bool thisTruckInWait = false;
  // Tons of this trip.
  float capacityToPick = 0;

 protected:
  void OnReacheAtDestination() override;
  void OnReacheAtFinalDestination() override;
  float GetIndividualTruckSpeed() const override;
  float GetTruckSpeed_ByUpgrade() const override;

 private:
  TruckInfoScriptableObject& Data() const;
  void StartTrip(int plotId, TruckType type, float tons);
  Routine LoadFromBin();
  Routine LoadFromPile();
  // Until the driver is back, bags fly from the pile into the truck.
  Routine FlingBags(Ref<TruckDriver> driver, Vec3 from);
  void FlingBag(Vec3 from, int number);
  Routine WaitAtGate();
  Routine Unload();
  Routine UnloadAtHub();
  static int GetConvertedCapacityForTrashHub(float tons);
  // Books the load and its pay.
  void TakeLoad(const Ref<IndiHousingData>& house);
  void Halt(DistractionType type);
  void OnClickOnTruck();
  void StopSleepingAnimation();

  Ref<IndiHousingData> trashFiller;
  Ref<TrashPileScript> targetedTrashPile;
  bool isStartedFor_HUB = false;
  // Floats over a truck in trouble. A tap on it helps.
  Ref<IncidentSign> sign;
  bool isBeingRepaired = false;
  Ref<Particles> steam;
  Ref<WorldButton> truckTapButton;
};
