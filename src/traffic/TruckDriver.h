#pragma once

#include "engine/Component.h"
#include "engine/Spline.h"

class Person;

// A truck's driver on foot: to the trash, with it to where it is loaded, back to the cab. He is gone when he has
// climbed in.
class TruckDriver : public Component {
 public:
  // The higher the pace, the quicker he is.
  TruckDriver(int look, std::array<Spline, 3> paths, float pace)
      : look(look), pace(pace), currentPath(std::move(paths)) {}
  void OnCreate() override;

  Event<> onReachAtTrash, trashPlaced, onComeBack;
  // Seconds for each way at the usual pace.
  static constexpr float basePath1Time = 3, basePath2Time = 2.2f, basePath3Time = 0.8f;

 private:
  Routine Walk();
  const int look;
  const float pace;
  const std::array<Spline, 3> currentPath;
  Ref<Person> person;
};
