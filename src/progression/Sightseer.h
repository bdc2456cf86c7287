#pragma once

#include "map/TownMap.h"
#include "traffic/SimpleAI.h"

// Has come to see a monument: strolls about before it and takes pictures.
class Sightseer : public SimpleAI {
 public:
  Sightseer(const TownMap::Ground& sight, int look) : sight(sight), look(look) {}
  void OnCreate() override;
  void OnTargetReached() override;

 private:
  Vec3 Spot() const;
  void StrollOn();
  const TownMap::Ground& sight;
  const int look;
};
