#include "traffic/SimpleAI.h"

#include "engine/Screen.h"
#include "map/WalkMap.h"

SimpleAI::SimpleAI() : graphMask(WalkMap::land), destination(Position()) {}

void SimpleAI::SetDestination(Vec3 next) {
  destination = next;
  // If there is no way to the new place, the figure must not go on along the old one and seem to arrive.
  path.clear();
  SearchPath();
}

Routine SimpleAI::WalkTo(Vec3 place) {
  SetDestination(place);
  if (!HasWay()) co_return SetPosition(place);
  co_await Until([this] { return pathEnded; });
}

void SimpleAI::SearchPath() {
  pathEnded = false;
  std::vector<Vec3> found = WalkMap::Instance()->FindPath(Position(), destination, graphMask);
  if (found.empty()) return;
  path = std::move(found);
  currentWaypoint = 0;
  facesIt = false;
}

void SimpleAI::OnFrame() {
  if (!canMove || path.empty() || pathEnded || !(movesUnseen || Screen::IsWatched())) return;
  if (currentWaypoint >= path.size()) {
    pathEnded = true;
    OnDestinationReached.Raise();
    OnTargetReached();
    return;
  }
  const Vec3 position = Position(), offset = path[currentWaypoint] - position, way{offset.x, 0, offset.z};
  const float distance = way.Length();
  if (distance < nextWaypointDistance) {
    ++currentWaypoint;
    facesIt = false;
    return;
  }
  object->SetPosition(position + way.Normalized() * std::min(distance, speed * Time::Frame() * Time::PauseFactor()));
  if (facesIt) return;
  const Vec3 turn = object->LocalTurn();
  const float wanted = Degrees(std::atan2(way.x, way.z));
  // Measured in the world, as the object to which this one belongs may be turned, too.
  const float missing = ShortAngle(wanted - object->World().Turn().y);
  facesIt = std::abs(missing) <= 0.5f;
  if (!facesIt) object->SetLocalTurn({turn.x, turn.y + missing * Clamp01(rotationSpeed * Time::Frame()), turn.z});
}
