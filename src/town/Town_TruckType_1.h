#pragma once

#include "town/BaseTruck.h"
#include "town/NewTruckHandler.h"

class IndiHousingData;
class Person;
class TrashPileScript;

// A garbage truck of the depot. It fetches a load from a bin or a pile, is paid for it there, brings it to the dump yard, is paid
// again, and earns a little for coming home. Before a full yard it waits.
class Town_TruckType_1 : public BaseTruck {
 public:
  Town_TruckType_1(TruckModel model, int index);
  void OnCreate() override;

  void SetTrashBinDataAndStart(Ref<IndiHousingData> house);
  void GetPileDataAndStart(Ref<TrashPileScript> pile);
  // Nothing to fetch: it drives out and stands there until there is.
  void GoAndWait();
  void DisableAndAddToQueue();

  TruckDataForSave SaveTruckPositionData() const;
  // Goes on with a saved trip; false when that can't be.
  bool Restore(const TruckDataForSave& saved);

  const TruckModel truckModel;
  bool thisTruckInWait = false;
  // Tons of this trip.
  float capacityToPick = 0;

 protected:
  void OnReacheAtDestination() override;
  void OnReacheAtFinalDestination() override;
  float GetTruckSpeed_ByUpgrade() const override;

 private:
  TruckInfoScriptableObject& Data() const;
  void StartTrip(int plotId, TruckType type, float tons);
  Routine LoadFromBin();
  Routine LoadFromPile();
  Routine WaitAtGate();
  Routine Unload();
  Routine UnloadAtHub();
  void Pay(const Ref<Component>& where, IdleCurrency amount, GameCurrencyChangeId id);
  void ShowLoad(bool isLoaded);
  // Books the load and its pay.
  void TakeLoad(const Ref<IndiHousingData>& house);

  Ref<IndiHousingData> trashFiller;
  Ref<TrashPileScript> targetedTrashPile;
  bool isStartedFor_HUB = false;
};
