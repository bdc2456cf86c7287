#pragma once

#include "engine/Collider.h"

class BaseTruck;

// Looks ahead of a truck and halts it before another one, so that trucks queue instead of driving through each other.
// Once the way is clear it gets up speed again within a second.
class TruckSpeedBreaker : public Component {
 public:
  // A ray that begins so far before and beside the truck's middle.
  struct RaycastData {
    Vec3 from;
    float distance;
  };
  explicit TruckSpeedBreaker(Ref<BaseTruck> truck) : truck(truck) {}
  void OnLateFrame() override;

  Ref<BaseTruck> truck;
  // The one before which this truck stands.
  Ref<TruckSpeedBreaker> oppositetruck;
  std::vector<RaycastData> raycastDatas{{{-1, 0, 3}, 6}, {{1, 0, 3}, 6}};
  uint32_t layerMask = ~0u;

 protected:
  // Whether it waits for this thing, which isn't a truck.
  virtual bool StopsFor(const Collider&) const { return false; }

 private:
  bool IsBlocked();
  bool IsInRing() const;
  // Until then it looks at nothing: of trucks that wait for each other one must begin.
  double blindUntil = 0;
};

// Town trucks also let the municipality's cleaners pass who carry trash to the composter, unless a remote value says
// otherwise.
class TruckSpeedBreakerForTownTruck : public TruckSpeedBreaker {
 public:
  using TruckSpeedBreaker::TruckSpeedBreaker;

 protected:
  bool StopsFor(const Collider& collider) const override;
};
