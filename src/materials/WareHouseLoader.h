#pragma once

#include "buildings/Forklift.h"

class WareHouseTruckType;

// The warehouse's forklift: it fetches a unit from its pile for each truck, in the order in which they leave.
class WareHouseLoader : public Forklift {
 public:
  WareHouseLoader() : Forklift("materials warehouse") {}
  void AddToQueue(const Ref<WareHouseTruckType>& truck) { truckQueue.push_back(truck); }
  void OnFirstFrame() override { Start(Work()); }

 protected:
  // The forklift drives faster when trucks do, or it would hold them up.
  float Pace() const override;

 private:
  Routine Work();
  // The truck that stands at the loading place. No other can pass it, even if the forklift has fetched something else.
  Ref<WareHouseTruckType> FindWaiting() const;
  std::deque<Ref<WareHouseTruckType>> truckQueue;
};
