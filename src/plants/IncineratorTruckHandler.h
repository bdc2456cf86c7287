#pragma once

#include "core/Singleton.h"
#include "plants/BunkerTruck.h"

// Fetches trash from the dump yard for the incinerator.
class Incinerator_TruckType : public BunkerTruck {
 public:
  Incinerator_TruckType() : BunkerTruck("truck_incinerator") {}

 protected:
  Routine Load() override;
};

// The incinerator's trucks of the first chapter. They leave as long as the yard has trash that nobody was sent for.
class IncineratorTruckHandler : public SingletonBaseController<IncineratorTruckHandler> {
 public:
  void OnCreate() override;
};

// Fetches boxes from the separation plant for the incinerator. Each counts as a ton.
class Incinerator_TruckType_2 : public BunkerTruck {
 public:
  // It's faster than trucks that fetch trash, as it has farther to go.
  Incinerator_TruckType_2() : BunkerTruck("truck_box") { truckSpeed = 15; }

 protected:
  Routine Load() override;
  void OnBurnt() override;
};

// The incinerator's trucks of the later chapters. They leave as long as boxes wait to be burnt.
class IncineratorTruckhandler_2 : public SingletonBaseController<IncineratorTruckhandler_2> {
 public:
  void OnCreate() override;
};
