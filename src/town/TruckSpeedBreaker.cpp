#include "town/TruckSpeedBreaker.h"

#include "services/GeneralConfigManager.h"
#include "town/BaseTruck.h"

static std::vector<TruckSpeedBreaker*> breakers;

void TruckSpeedBreaker::OnEnable() { breakers.push_back(this); }
void TruckSpeedBreaker::OnDisable() { std::erase(breakers, this); }

void TruckSpeedBreaker::OnLateFrame() {
  oppositetruck = {};
  ahead.clear();
  truck->isStop = false;
  // Who doesn't drive needs no more ground than he stands on.
  if (!truck->IsDriving() || truck->isSleeping) return;
  for (const float distance : {detectionDistance, 2 * detectionDistance}) {
    Vec3 way;
    const Vec3 place = truck->PointAhead(distance, way);
    ahead.push_back({place, truck->collider->Box().half, RightOf(way), way});
  }
  truck->isStop = Time::Now(Clock::Game) >= blindUntil && IsBlocked();
  truck->truckPickUpSpeed = truck->isStop ? 0 : std::min(1.0f, truck->truckPickUpSpeed + Time::Frame());
}

bool TruckSpeedBreaker::IsBlocked() {
  // Twice as far as a truck looks ahead, with both trucks' own length: from farther away nobody is in the way.
  constexpr float farthest = 4 * detectionDistance + 30;
  const Vec3 place = truck->Position();
  for (TruckSpeedBreaker* other : breakers) {
    if (other == this || !other->truck->collider->IsEnabled()) continue;
    if ((other->truck->Position() - place).Length() > farthest) continue;
    const bool stands = ahead[0].Touches(other->truck->collider->Box());
    if (!stands && !LetsGoFirst(*other)) continue;
    if (other->WaitsFor(*this)) {
      // Free ground is this truck's then. Where trucks hold each other up, one has to squeeze through.
      if (!stands) continue;
      blindUntil = Time::Now(Clock::Game) + 1;
    }
    oppositetruck = other;
    return true;
  }
  return StopsForOthers();
}

// Where ways meet or cross, the nearer one has the right of way.
bool TruckSpeedBreaker::LetsGoFirst(const TruckSpeedBreaker& other) const {
  for (const GroundBox& mine : ahead) {
    for (const GroundBox& its : other.ahead) {
      if (!mine.Touches(its)) continue;
      const Vec3 between = (ahead[0].center + other.ahead[0].center) / 2;
      return (other.truck->Position() - between).Length() < (truck->Position() - between).Length();
    }
  }
  return false;
}

// Directly, or because the one for which it waits does.
bool TruckSpeedBreaker::WaitsFor(const TruckSpeedBreaker& other) const {
  Ref<TruckSpeedBreaker> next = oppositetruck;
  for (size_t i = 0; i < breakers.size() && next; ++i, next = next->oppositetruck) {
    if (next.Id() == other.Id()) return true;
  }
  return false;
}

bool TruckSpeedBreakerForTownTruck::StopsForOthers() const {
  return GeneralConfigManager::GetConfig().cleaner_block_trucks_enabled &&
         CastRay(truck->Position(), object->World().Forward(), 10, layerMask).collider;
}
