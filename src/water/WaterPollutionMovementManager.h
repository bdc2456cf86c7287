#pragma once

#include "core/Singleton.h"
#include "save/StoredRecord.h"
#include "traffic/Fleet.h"
#include "water/WaterMunicipalityData.h"
#include "water/WaterTrashPatch.h"

struct DataSaveForWaterTrashPatch {
  std::vector<WaterTrashPatchSaveDataModel> waterTrashPatchSaveDataModel;
  FIELDS(waterTrashPatchSaveDataModel)
};

// The trash on the river, and the boats that fish it out: every seven seconds one sets out for a patch.
class WaterPollutionMovementManager : public SingletonBaseController<WaterPollutionMovementManager> {
 public:
  void OnCreate() override;
  void OnFirstFrame() override;
  // Trash floats from the start, whether there are boats or not.
  void PreInit(const BaseWaterMunicipalityData& tuning);
  void SpawnBoat(int count = 1) { fleet->InstantiateTruck(count); }

  struct Trip {
    Ref<WaterTrashPatch> patch;
    // Where the boat stops: on the water, with the trash in reach of its scoop.
    Vec3 place;
  };
  // Where the boat that sets out now goes.
  Trip next;
  // Where boats leave the harbour and come back, and where each of them lies in it: side by side, with its bow to the
  // river.
  Vec3 Gate() const;
  Vec3 Mooring(int boat) const;
  Vec3 ToRiver() const;

 private:
  bool TakePatch();

  Ref<Fleet> fleet;
  StoredRecord<DataSaveForWaterTrashPatch> saved{this, "water_municipality", "waterTrashPatch_v1"};
  std::vector<Ref<WaterTrashPatch>> patchArray, waterTrashQueue;
};
