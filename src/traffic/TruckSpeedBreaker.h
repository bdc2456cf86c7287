#pragma once

#include "engine/Collider.h"

class BaseTruck;

// Keeps a truck from driving into others. It looks ahead along the truck's way, also round corners, and halts the truck
// before one that stands or drives there. Where two ways meet, the nearer one goes first. Once the way is clear the
// truck gets up speed again within a second.
class TruckSpeedBreaker : public Component {
 public:
  explicit TruckSpeedBreaker(Ref<BaseTruck> truck) : truck(truck) {}
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

  Ref<BaseTruck> truck;
  // The one for which this truck stands.
  Ref<TruckSpeedBreaker> oppositetruck;
  // So much room a truck wants before it.
  static constexpr float detectionDistance = 5;

 protected:
  // Whether something else than a truck is in its way.
  virtual bool StopsForOthers() const { return false; }

 private:
  // A truck that others must mind, as all stand in this frame.
  struct Spot {
    TruckSpeedBreaker* breaker;
    GroundBox box;
    float radius;
  };
  static const std::vector<Spot>& Spots();
  void LookAhead();
  bool IsBlocked();
  bool LetsGoFirst(const TruckSpeedBreaker& other) const;
  bool WaitsFor(const TruckSpeedBreaker& other) const;
  // The ground that the truck will stand on next, and after that.
  std::vector<GroundBox> ahead;
  // Until then it looks at nothing: of trucks that wait for each other one must begin.
  double blindUntil = 0;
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
