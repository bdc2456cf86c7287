#include "town/TruckSpeedBreaker.h"

#include "services/GeneralConfigManager.h"
#include "town/BaseTruck.h"

void TruckSpeedBreaker::OnLateFrame() {
  if (truck->listOfPath.empty()) return;
  truck->isStop = IsBlocked();
  truck->truckPickUpSpeed = truck->isStop ? 0 : std::min(1.0f, truck->truckPickUpSpeed + Time::Frame());
}

bool TruckSpeedBreaker::IsBlocked() {
  oppositetruck = {};
  if (Time::Now(Clock::Game) < blindUntil) return false;
  const Pose& pose = object->World();
  for (const RaycastData& ray : raycastDatas) {
    const RayHit hit = CastRay(pose.Point(ray.from), pose.Forward(), ray.distance, layerMask, object);
    if (!hit.collider) continue;
    if (hit.collider->tag == "truck") {
      oppositetruck = hit.collider->Find<TruckSpeedBreaker>();
      if (IsInRing()) blindUntil = Time::Now(Clock::Game) + 0.2;
      return true;
    }
    if (StopsFor(*hit.collider)) return true;
  }
  return false;
}

// Two trucks nose to nose, or several round a crossing.
bool TruckSpeedBreaker::IsInRing() const {
  Ref<TruckSpeedBreaker> next = oppositetruck;
  for (int i = 0; i < 60 && next; ++i, next = next->oppositetruck) {
    if (next.Id() == Id()) return true;
  }
  return false;
}

bool TruckSpeedBreakerForTownTruck::StopsFor(const Collider& collider) const {
  return collider.tag == "cleaner" && GeneralConfigManager::GetConfig().cleaner_block_trucks_enabled;
}
