#pragma once

#include "engine/Component.h"

// Walks its object to a place over the town's open ground and says when it is there.
class SimpleAI : public Component {
 public:
  void OnFirstFrame() override { SearchPath(); }
  void OnFrame() override;

  void SetDestination(Vec3 next);
  // For one's own routine: co_await WalkTo(place). Where no way leads it just turns up: nobody may get stuck.
  Routine WalkTo(Vec3 place);
  // A way from where it stands. When there is none, it goes on as before.
  void SearchPath();
  bool HasWay() const { return !path.empty(); }
  // Which ground it may use: bits of WalkMap.
  uint32_t graphMask;
  virtual void OnTargetReached() {}

  Event<> OnDestinationReached;
  Vec3 destination;
  float speed = 3, rotationSpeed = 10, nextWaypointDistance = 0.2f;
  bool canMove = true;
  // Off for those who walk only for the eye: they rest while nobody looks.
  bool movesUnseen = true;
  bool pathEnded = false;

  SimpleAI();

 private:
  std::vector<Vec3> path;
  size_t currentWaypoint = 0;
  // It has turned to its next point, to which it goes straight.
  bool facesIt = false;
};
