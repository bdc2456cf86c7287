#pragma once

#include "engine/Collider.h"

class BaseTruck;

// Keeps a truck from driving into others. It looks ahead along the truck's way, also round corners, and halts the truck
// before one that stands or drives there. Where two ways meet, the nearer one goes first; at a crossing of streets it
// is who came first, and nobody drives on before there is room behind it. Once the way is clear the truck gets up speed
// again within a second.
class TruckSpeedBreaker : public Component {
 public:
  explicit TruckSpeedBreaker(Ref<BaseTruck> truck) : truck(truck) {}
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

  Ref<BaseTruck> truck;
  // The truck for which this one has halted.
  Ref<TruckSpeedBreaker> oppositetruck;
  // So much room a truck wants before it.
  static constexpr float detectionDistance = 5;

 protected:
  // Whether something else than a truck is in its way.
  virtual bool StopsForOthers() const { return false; }

 private:
  // Where a truck stands in this frame, for the others to mind.
  struct Spot {
    TruckSpeedBreaker* breaker;
    GroundBox box;
    float radius;
  };
  static const std::vector<Spot>& Spots();
  void LookAhead();
  bool IsBlocked();
  // Whether it is close behind the other truck, in the same lane.
  bool IsCloseBehind(const TruckSpeedBreaker& other) const;
  bool LetsGoFirst(const TruckSpeedBreaker& other) const;
  bool WaitsFor(const TruckSpeedBreaker& other) const;
  // The ground on which it will stand after so many metres.
  GroundBox GroundAfter(float distance) const;

  void FindCrossing();
  void LeaveCrossing() { crossing = nullptr, isCrossing = false; }
  // Whether it must wait before the crossing, for trucks that came first or for room behind it.
  bool WaitsAtCrossing();
  bool MeetsThere(const TruckSpeedBreaker& other) const;

  // How far the truck's body reaches beyond its ground, before and behind.
  float nose = 0, tail = 0;
  // The ground that the truck will stand on next, and after that.
  std::vector<GroundBox> ahead;
  // The middle of the crossing to which it has come, the ground that it needs there, and whether it drives over it.
  const Vec3* crossing = nullptr;
  std::vector<GroundBox> wayAcross;
  double cameAt = 0;
  bool isCrossing = false;
  // Around this place there is no crossing for so many metres.
  Vec3 openRoad;
  float openFor = 0;
  // Until this time it doesn't look ahead: of trucks that wait for each other one must begin.
  double blindUntil = 0;
  // The truck that stood before this one when it came to a halt.
  Ref<TruckSpeedBreaker> haltedFor;
};

// Town trucks also let the municipality's cleaners pass who carry trash to the composter, unless a remote value says
// otherwise.
class TruckSpeedBreakerForTownTruck : public TruckSpeedBreaker {
 public:
  using TruckSpeedBreaker::TruckSpeedBreaker;
  // On this layer cleaners are solid while they carry trash.
  static constexpr uint32_t layerMask = 2;

 protected:
  bool StopsForOthers() const override;
};
