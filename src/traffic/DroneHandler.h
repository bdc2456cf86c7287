#pragma once

#include "engine/Enum.h"
#include "engine/Model.h"
#include "engine/Record.h"

class Flight;
class LandingField;
class ProgressPin;

ENUM(AircraftAt, idle, AtStartPosition, OnWayToTarget, AtTarget, OnWayToDump, AtDump, OnMoveDownForDumpTrash,
     OnWayToStartPosition)

// Something that an aircraft fetches.
struct AirCraftTarget {
  Vec3 position;
  // Called when the aircraft begins to take it up, which lasts so many seconds.
  std::function<void(float seconds)> take;
  float tons = 1;
  // Heaps need a net, what lies in a bin is gripped.
  bool needsNet = false;
};

// Everything that flies and fetches trash: it hovers over one target after the other, drops all of it at one place and
// lands where it is parked. Its kind says what it can carry, how fast it is and what that brings.
class DroneHandler : public Component {
 public:
  enum class Kind { Drone, Helicopter };
  DroneHandler(Kind kind, std::string model) : kind(kind), model(std::move(model)) {}
  void OnCreate() override;

  void SetOut(std::vector<AirCraftTarget> targets);
  // After a restart: goes on with a trip on which so many tons hung on the cable. Without any it only flies home.
  void GoOn(float tons);
  // Whether a restart must go on with its trip: from the first load that it takes up until its battery is full again.
  bool IsToGoOn() const;
  // Parked, with a full battery.
  bool IsReady() const { return aircraftAt == AircraftAt::idle && droneBattry >= 100; }
  // After each trip a drone must charge its battery; a helicopter needn't.
  void DroneCharging();
  // Moves up to its new place in the line of parked aircraft.
  void HopTo(Vec3 place);

  const Kind kind;
  AircraftAt aircraftAt = AircraftAt::idle;
  float droneBattry = 100;
  // Tons that it has taken and not dropped yet.
  float load = 0;
  float Room() const { return airCraftTrashLoadCapacity() - load; }
  Ref<LandingField> field;

 protected:
  virtual float airCraftTrashLoadCapacity() const = 0;
  virtual float airCraftMoveSpeed() const = 0;
  // Seconds that it takes to take up one target.
  virtual float airCarftTrashLoadTime() const = 0;

 private:
  // What designers set for each kind: content/tuning/aircraft.json.
  struct Tuning {
    // Metres over the ground: between two places, over what it takes up, and where it drops it.
    float altitude = 0, pickHeight = 0, dumpHeight = 0;
    // Up and down, in metres a second.
    float climbSpeed = 0;
    // 0 needs no charging.
    float droneChargeTime = 0;
    float scale = 0;
    void Check() const;
    FIELDS(altitude, pickHeight, dumpHeight, climbSpeed, droneChargeTime, scale)
  };
  Routine Trip(std::vector<AirCraftTarget> targets);
  Routine CollectTrash(const AirCraftTarget& target);
  Routine DumpTrash();
  Routine GoHome();
  // Flies there, high above the ground. A helicopter turns towards the place first.
  Routine FlyOver(Vec3 place);
  Routine MoveTo(Vec3 place, bool isLevel);
  Vec3 Above(Vec3 place, float height) const { return {place.x, height, place.z}; }

  const std::string model;
  Tuning tuning;
  Ref<Flight> flight;
  Ref<ProgressPin> progress;
};
