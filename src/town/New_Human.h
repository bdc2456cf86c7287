#pragma once

#include "traffic/Person.h"

// Carries one ton of trash from a house to its bin and goes home again.
class New_Human : public Component {
 public:
  New_Human(int look, Vec3 door, Vec3 bin) : look(look), door(door), bin(bin) {}
  void OnCreate() override;
  Event<> onReachAtTrash, onComeBack;

 private:
  Routine Walk();
  int look;
  Vec3 door, bin;
  Ref<Person> person;
};
