#pragma once

#include "traffic/Person.h"

// Carries one ton of trash from a house to its bin and goes home again. At the end of the way the bin lies ahead.
class New_Human : public Component {
 public:
  New_Human(int look, const std::array<Vec3, 3>& way) : look(look), way(way) {}
  void OnCreate() override;
  Event<> onReachAtTrash, onComeBack;
  // How long a trip takes: every house has its bin at the same place.
  static constexpr float seconds = 5.25f;

 private:
  Routine Walk();
  int look;
  const std::array<Vec3, 3> way;
  Ref<Person> person;
};
