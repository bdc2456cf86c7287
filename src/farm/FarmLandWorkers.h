#pragma once

#include "engine/Model.h"
#include "names/PlantType.h"
#include "traffic/SimpleAI.h"

class FarmLand_CropHolder;
class Person;

// Somebody who works on the fields, one patch after the other, and rests beside them.
class FarmLandWorker : public SimpleAI {
 public:
  FarmLandWorker(int look, float pace) : look(look) { speed = pace; }
  void OnCreate() override;

 protected:
  // Whether the worker finds something to do. DoTrip() does one piece of it.
  virtual bool HasWork() const = 0;
  virtual Routine DoTrip() = 0;
  Routine WorkAt(Ref<FarmLand_CropHolder> patch);

  Ref<Person> person;

 private:
  Routine Live();
  const int look;
};

// Fetches bags from the farm hub and sows one bed after the other, evenly over the time that crops need: so they ripen
// one after the other, too, and each bed more brings more.
class FarmLand_Worker_ToPlant : public FarmLandWorker {
 public:
  FarmLand_Worker_ToPlant() : FarmLandWorker(4, 9) {}

 protected:
  bool HasWork() const override;
  Routine DoTrip() override;

 private:
  // In game time.
  double nextTrip = 0;
};

// Cuts what is ripe and carries it to the warehouse.
class FarmLand_Worker_ToHarvest : public FarmLandWorker {
 public:
  FarmLand_Worker_ToHarvest() : FarmLandWorker(9, 9) {}
  void OnCreate() override;

 protected:
  bool HasWork() const override;
  Routine DoTrip() override;

 private:
  Ref<Model> basket;
};
