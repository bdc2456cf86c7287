#include "traffic/TruckSpeedBreaker.h"

#include "services/GeneralConfigManager.h"
#include "traffic/BaseTruck.h"

static std::vector<TruckSpeedBreaker*> breakers;
// The frame for which the spots were taken; 0 when somebody came or left.
static uint64_t spotsOf = 0;

void TruckSpeedBreaker::OnEnable() {
  breakers.push_back(this);
  spotsOf = 0;
}

void TruckSpeedBreaker::OnDisable() {
  std::erase(breakers, this);
  spotsOf = 0;
}

// Nobody drives on while all look ahead, and each looks at all others.
const std::vector<TruckSpeedBreaker::Spot>& TruckSpeedBreaker::Spots() {
  static std::vector<Spot> spots;
  if (std::exchange(spotsOf, Time::FrameNumber()) == Time::FrameNumber()) return spots;
  spots.clear();
  for (TruckSpeedBreaker* breaker : breakers) {
    Collider& collider = *breaker->truck->collider;
    if (!collider.IsEnabled()) continue;
    const GroundBox& box = collider.Box();
    spots.push_back({breaker, box, box.Radius()});
  }
  return spots;
}

// All look in the same frames, as each must know what the others do. Nobody gets far in between.
static bool IsTimeToLook() {
  constexpr double secondsBetween = 1 / 12.0;
  static uint64_t frame = 0;
  static double last = 0;
  static bool isTime = false;
  if (std::exchange(frame, Time::FrameNumber()) == Time::FrameNumber()) return isTime;
  const double now = std::floor(Time::Now(Clock::Game) / secondsBetween);
  return isTime = std::exchange(last, now) != now;
}

void TruckSpeedBreaker::OnLateFrame() {
  BaseTruck& own = *truck;
  // Who doesn't drive needs no more ground than he stands on.
  const bool isUnderway = own.IsDriving() && !own.isSleeping;
  if (IsTimeToLook() || !isUnderway) {
    oppositetruck = {};
    ahead.clear();
    own.isStop = false;
    if (isUnderway) LookAhead();
  }
  if (isUnderway) own.truckPickUpSpeed = own.isStop ? 0 : std::min(1.0f, own.truckPickUpSpeed + Time::Frame());
}

void TruckSpeedBreaker::LookAhead() {
  BaseTruck& own = *truck;
  const Vec2 half = own.collider->Box().half;
  for (const float distance : {detectionDistance, 2 * detectionDistance}) {
    Vec3 way;
    const Vec3 place = own.PointAhead(distance, way);
    ahead.push_back({place, half, RightOf(way), way});
  }
  own.isStop = Time::Now(Clock::Game) >= blindUntil && IsBlocked();
}

bool TruckSpeedBreaker::IsBlocked() {
  // From farther away nobody can get onto the ground that this truck needs: half of it, all that the other one needs,
  // and both trucks' own length.
  const Vec3 middle = (ahead[0].center + ahead[1].center) / 2;
  const float reach = 3 * detectionDistance + 1 + ahead[0].Radius();
  for (const auto& [other, box, radius] : Spots()) {
    const float x = box.center.x - middle.x, z = box.center.z - middle.z, farthest = reach + radius;
    if (x * x + z * z > farthest * farthest || other == this) continue;
    const bool stands = ahead[0].Touches(box);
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
  if (other.ahead.empty()) return false;
  const Vec3 apart = other.ahead[0].center - ahead[0].center;
  const float reach = 2 * detectionDistance + 4 + 2 * (ahead[0].half.x + ahead[0].half.y);
  if (std::abs(apart.x) > reach || std::abs(apart.z) > reach) return false;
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
