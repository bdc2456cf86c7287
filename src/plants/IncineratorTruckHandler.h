#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "plants/FireTruck.h"

// Fetches trash from the dump yard for the incinerator.
class Incinerator_TruckType : public FireTruck {
 public:
  Incinerator_TruckType() : FireTruck("truck_incinerator") {}

 protected:
  Routine Load() override;
};

// The incinerator's trucks of the first chapter. They leave as long as the yard has trash that nobody was sent for.
class IncineratorTruckHandler : public SingletonBaseController<IncineratorTruckHandler> {
 public:
  void OnCreate() override;
  void InstantiateTruck_OnLaunch();
  void InstantiateTruck() { fleet->InstantiateTruck(); }
  // The truck on loan goes back.
  void DeleteTruck() { fleet->DeleteTruck(); }

 private:
  Ref<Fleet> fleet;
};
