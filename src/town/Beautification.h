#pragma once

#include "map/TownMap.h"
#include "names/StageType.h"

// Something pretty that appears once a building has reached a level.
struct HousesBeautificationInfo {
  int levelToUpgrade = 0;
  Ref<Model> objectToUpgrade;
};

// Flower beds, lamps and trees that come with the levels of the building beside which they stand:
// content/towns/decor.json.
class Beautification : public Component {
 public:
  // The building's place, and the name of its list in `decor.json`.
  Beautification(const TownMap::Place& place, std::string decor) : place(place), decor(std::move(decor)) {}
  void OnCreate() override;
  // All that came with the levels up to this one drops into its place: a building may rise by more than one at once.
  void OnHousesLevelUpgrade(int level);

  std::vector<HousesBeautificationInfo> HousesBeautificationList;

 protected:
  // Reads the building's level, shows what belongs to it and listens for more.
  virtual void InitializeUpgradeObject() = 0;
  void ShowUpTo(int level);

 private:
  const TownMap::Place place;
  const std::string decor;
};

class HousesBeautification : public Beautification {
 public:
  explicit HousesBeautification(int uniqueId);
  void InitializeUpgradeObject() override;
  const int uniqueId;
};

// For all buildings but the old town's houses. Each building says itself which level it has.
class FactoryBeautification : public Beautification {
 public:
  FactoryBeautification(StageType stage, const std::string& site);
  void InitializeUpgradeObject() override;
  const StageType stage;
  int currentLevel = 0;
};
