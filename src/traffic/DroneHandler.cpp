#include "traffic/DroneHandler.h"

#include "engine/Misspelt.h"
#include "traffic/Flight.h"
#include "traffic/LandingField.h"
#include "widgets/ProgressPin.h"

void DroneHandler::Tuning::Check() const {
  if (altitude < pickHeight || altitude < dumpHeight || pickHeight <= 0 || dumpHeight <= 0)
    throw WrongValue("an aircraft flies higher than where it takes up and drops its load");
  if (climbSpeed <= 0 || scale <= 0 || droneChargeTime < 0) throw WrongValue("climbSpeed and scale must be above 0");
}

void DroneHandler::OnCreate() {
  std::map<std::string, Tuning> kinds;
  LoadAllOf(kinds, "tuning/aircraft");
  tuning = kinds[kind == Kind::Drone ? "drone" : "helicopter"];
  object->SetLocalScale(tuning.scale);
  flight = Add<Flight>(model, kind == Kind::Drone, tuning.altitude);
  progress = Add<ProgressPin>();
}

void DroneHandler::SetOut(std::vector<AirCraftTarget> targets) {
  aircraftAt = AircraftAt::AtStartPosition;
  StopTweens(this);
  Start(Trip(std::move(targets)));
}

bool DroneHandler::IsToGoOn() const { return load > 0 || aircraftAt >= AircraftAt::OnWayToDump || droneBattry < 100; }

void DroneHandler::GoOn(float tons) {
  load = std::clamp(tons, 0.0f, airCraftTrashLoadCapacity());
  SetPosition(Above(Position(), tuning.altitude));
  std::vector<AirCraftTarget> targets;
  if (load > 0) {
    flight->LowerClaw(2, 1);
    flight->ShowLoad(1, 1, true);
    targets = field->FindWork(*this);
  }
  SetOut(std::move(targets));
}

Routine DroneHandler::Trip(std::vector<AirCraftTarget> targets) {
  flight->SetFlying(true);
  co_await GameSeconds(1);
  co_await MoveTo(Above(Position(), tuning.altitude), false);
  for (const AirCraftTarget& target : targets) {
    aircraftAt = AircraftAt::OnWayToTarget;
    co_await FlyOver(target.position);
    aircraftAt = AircraftAt::AtTarget;
    co_await CollectTrash(target);
  }
  if (load > 0) co_await DumpTrash();
  co_await GoHome();
}

Routine DroneHandler::CollectTrash(const AirCraftTarget& target) {
  const Vec3 place = target.position;
  co_await MoveTo(Above(place, tuning.pickHeight), false);
  co_await flight->LowerClaw(tuning.pickHeight - place.y, 1);
  const float seconds = airCarftTrashLoadTime();
  target.take(seconds);
  load += target.tons;
  progress->Run("trash", seconds);
  flight->ShowLoad(1, seconds, target.needsNet);
  co_await GameSeconds(seconds);
  co_await flight->LowerClaw(2, 1);
  co_await MoveTo(Above(place, tuning.altitude), false);
}

// One aircraft comes down at a time; the others hover until it is up again.
Routine DroneHandler::DumpTrash() {
  aircraftAt = AircraftAt::OnWayToDump;
  const Ref<DroneHandler> self = this;
  co_await FlyOver(field->JoinDumpQueue(self));
  aircraftAt = AircraftAt::AtDump;
  co_await Until([&] { return field->IsFirstToDump(self); });
  const Vec3 dump = field->DumpPoint();
  co_await FlyOver(dump);
  aircraftAt = AircraftAt::OnMoveDownForDumpTrash;
  co_await MoveTo(Above(dump, tuning.dumpHeight), false);
  flight->DropLoad();
  co_await GameSeconds(0.7f);
  load = 0;
  field->OnDumped(*this);
  flight->LowerClaw(0, 1);
  co_await GameSeconds(1.3f);
  co_await MoveTo(Above(dump, tuning.altitude), false);
  field->LeaveDumpQueue(self);
}

Routine DroneHandler::GoHome() {
  aircraftAt = AircraftAt::OnWayToStartPosition;
  if (tuning.droneChargeTime > 0) droneBattry = 0;
  const Ref<DroneHandler> self = this;
  co_await FlyOver(field->FreePlace(kind));
  // The place may have changed on the way, if another aircraft has come home before this one.
  const Vec3 place = field->Park(self);
  co_await MoveTo(Above(place, tuning.altitude), true);
  co_await MoveTo(place, false);
  flight->SetFlying(false);
  aircraftAt = AircraftAt::idle;
  field->LineUp(kind);
}

Routine DroneHandler::FlyOver(Vec3 place) {
  const Vec3 way = Above(place, 0) - Above(Position(), 0);
  if (kind == Kind::Helicopter && way.Length() > 1) {
    TurnAlong(this, way, 2).Ease(Ease::InOutSine);
    co_await GameSeconds(1);
  }
  co_await MoveTo(Above(place, tuning.altitude), true);
}

// It speeds up, slows down before the end, and stops exactly there.
Routine DroneHandler::MoveTo(Vec3 place, bool isLevel) {
  constexpr float acceleration = 7;
  float speed = 0;
  for (float left; (left = (place - Position()).Length()) > 0.05f; co_await NextFrame()) {
    const float time = Time::Frame() * Time::PauseFactor();
    speed = std::min(speed + acceleration * time, isLevel ? airCraftMoveSpeed() : tuning.climbSpeed);
    speed = std::min(speed, 0.6f + std::sqrt(2 * acceleration * left));
    SetPosition(MoveTowards(Position(), place, speed * time));
  }
}

void DroneHandler::DroneCharging() {
  if (droneBattry > 0) return;
  // No longer empty, so that charging doesn't begin a second time; full only at its end.
  droneBattry = 1;
  progress->Run("bolt", tuning.droneChargeTime);
  After(Clock::Game, tuning.droneChargeTime, [this] { droneBattry = 100; });
}

void DroneHandler::HopTo(Vec3 place) {
  const Vec3 from = Position();
  if (aircraftAt != AircraftAt::idle || (place - from).Length() < 0.1f) return;
  flight->SetFlying(true);
  const auto hop = [this, from, place](float part) {
    SetPosition(Lerp(from, place, part) + Vec3{0, 14 * part * (1 - part), 0});
  };
  Animate(this, 0, 1, 2, hop).Ease(Ease::InOutSine).Then([this] { flight->SetFlying(false); });
}
