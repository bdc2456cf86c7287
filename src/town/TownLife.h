#pragma once

#include "engine/Component.h"
#include "engine/Spline.h"
#include "town/TownScenery.h"

class Person;

// What moves in the town for its own sake: people who stroll, gulls, boats, a train, the fountain, windmills,
// animals. Each plot that is cleared brings more people out.
class TownLife : public Component {
 public:
  explicit TownLife(const std::string& town) : record(SceneryRecord::Load(town)) {}
  void OnCreate() override;

 private:
  void Refresh();
  void AddStroller();
  void AddMover(const SceneryRecord::Mover& mover);
  void AddSails(Vec3 foot, float turn, float scale);

  const SceneryRecord record;
  std::vector<Spline> walks;
  std::vector<Ref<Person>> strollers;
  std::set<const void*> added;
};
