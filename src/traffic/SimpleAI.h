#pragma once

#include "engine/Component.h"

// Walks its object to a place over the town's open ground and says when it is there.
class SimpleAI : public Component {
 public:
  void OnFirstFrame() override { SearchPath(); }
  void OnFrame() override;

  void SetDestination(Vec3 next);
  // To wait in a routine until it has arrived: co_await WalkTo(place). Where no way leads it appears at once, so that
  // nobody gets stuck.
  Routine WalkTo(Vec3 place);
  // Finds a way from where it stands. If there is none, it goes on along the old one.
  void SearchPath();
  bool HasWay() const { return !path.empty(); }
  // Which ground it may use: bits of WalkMap.
  uint32_t graphMask;
  virtual void OnTargetReached() {}

  Event<> OnDestinationReached;
  Vec3 destination;
  float speed = 3, rotationSpeed = 10, nextWaypointDistance = 0.2f;
  bool canMove = true;
  // False for figures that are only there to be looked at: they stand still while nobody does.
  bool movesUnseen = true;
  bool pathEnded = false;

  SimpleAI();

 private:
  std::vector<Vec3> path;
  size_t currentWaypoint = 0;
  // Whether it has turned towards the next point of its way already.
  bool facesIt = false;
};
