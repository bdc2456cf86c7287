#pragma once

#include "engine/Component.h"
#include "engine/Spline.h"

class Person;

// People who stroll along the pavements and through the parks. The first ones dare out when a plot is cleared, and each further
// one brings more.
class TownLife : public Component {
 public:
  explicit TownLife(std::string town) : town(std::move(town)) {}
  void OnCreate() override;

 private:
  void Refresh();
  void AddStroller();

  const std::string town;
  std::vector<Spline> walks;
  std::vector<Ref<Person>> strollers;
};
