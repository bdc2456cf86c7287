#pragma once

#include "traffic/Person.h"

class Data_HUB_Animation;

// Carries boxes from the dock to the boat, one at a time, and rests where he waits when there are none.
class BoatWorker : public Component {
 public:
  struct Points {
    Vec3 office, storage, boat;
  };
  BoatWorker(const Ref<Data_HUB_Animation>& dock, Points points) : dock(dock), points(points) {}
  void OnCreate() override;

 private:
  Routine StartWork();

  const Ref<Data_HUB_Animation> dock;
  const Points points;
  Ref<Person> person;
  Ref<Model> trashQueb;
};
