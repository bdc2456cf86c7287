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
  // Or else it would hold up faster trucks.
  float Pace() const override;

 private:
  Routine Work();
  // Who stands at the loading place. It may be another one than was expected, and nobody passes him.
  Ref<WareHouseTruckType> FindWaiting() const;
  std::deque<Ref<WareHouseTruckType>> truckQueue;
};
