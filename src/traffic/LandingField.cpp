#include "traffic/LandingField.h"

#include "core/App.h"
#include "map/TownMap.h"
#include "save/StoredValue.h"

using Kind = DroneHandler::Kind;

// If there are more aircraft than places, the others stand in a row beyond the last place.
Vec3 LandingField::Place(Kind kind, int number) const {
  const auto& places = TownMap::Instance()->Site(rules.site).places.at(kind == Kind::Drone ? "drones" : "helicopters");
  const int last = int(places.size()) - 1;
  return places[size_t(std::min(number, last))] + Vec3{0, 0, 6} * float(std::max(0, number - last));
}

void LandingField::OnCreate() {
  SetPosition(rules.dump);
  App::KeepSaved(this, [this] { SaveTrips(); });
  Start(Dispatch());
}

// The tons on the cable of each aircraft that is on a trip.
static StoredValue<std::vector<float>> StoredLoads(const char* scope, Kind kind) {
  return {scope, kind == Kind::Drone ? "droneTrips" : "helicopterTrips"};
}

void LandingField::SaveTrips() {
  for (const Kind kind : {Kind::Drone, Kind::Helicopter}) {
    std::vector<float> loads;
    for (const Ref<DroneHandler>& one : all) {
      if (one->kind == kind && one->IsToGoOn()) loads.push_back(one->load);
    }
    const auto stored = StoredLoads(rules.scope, kind);
    if (stored.Get() != loads) stored = loads;
  }
}

void LandingField::Init() {
  for (const Kind kind : {Kind::Drone, Kind::Helicopter}) {
    std::vector<float> loads = StoredLoads(rules.scope, kind);
    // Earlier versions only stored how many aircraft had a load.
    const StoredValue<int> loaded{rules.scope, kind == Kind::Drone ? "droneLoadsInTheAir" : "helicopterLoadsInTheAir"};
    if (loaded != 0) loads.insert(loads.end(), size_t(std::clamp(int(loaded), 0, 20)), 1), loaded = 0;
    auto& line = lines[size_t(kind)];
    for (const float load : loads) {
      if (line.empty()) break;
      const Ref<DroneHandler> next = line.front();
      line.pop_front();
      next->GoOn(load);
    }
    LineUp(kind);
  }
}

void LandingField::AddAircraft(const Ref<DroneHandler>& aircraft) {
  aircraft->field = this;
  all.push_back(aircraft);
  const Vec3 place = Park(aircraft);
  aircraft->SetPosition(place);
  aircraft->object->SetLocalTurn({0, TownMap::Instance()->Site(rules.site).turn + 180, 0});
  // Each aircraft brings a landing pad of its own.
  const auto isSame = [&](const auto& one) { return one->kind == aircraft->kind; };
  const Ref<Model> pad = Create<Model>("landing_pad");
  pad->SetPosition(Place(aircraft->kind, int(std::count_if(all.begin(), all.end(), isSame)) - 1));
  pad->object->SetLocalScale(aircraft->kind == Kind::Drone ? 1.4f : 2);
}

Vec3 LandingField::Park(const Ref<DroneHandler>& aircraft) {
  lines[size_t(aircraft->kind)].push_back(aircraft);
  return Place(aircraft->kind, Count(aircraft->kind) - 1);
}

bool LandingField::IsAnyReady() const {
  return std::any_of(lines.begin(), lines.end(), [](const auto& line) { return !line.empty() && line[0]->IsReady(); });
}

void LandingField::LineUp(Kind kind) {
  const auto& line = lines[size_t(kind)];
  for (size_t i = 0; i < line.size(); ++i) line[i]->HopTo(Place(kind, int(i)));
  if (!line.empty() && line[0]->aircraftAt == AircraftAt::idle) line[0]->DroneCharging();
}

Vec3 LandingField::JoinDumpQueue(const Ref<DroneHandler>& aircraft) {
  int place = wattingDroneQueue.empty() ? -1 : 0;
  const auto isTaken = [&](const auto& one) { return one.second == place; };
  while (place >= 0 && std::any_of(wattingDroneQueue.begin(), wattingDroneQueue.end(), isTaken)) ++place;
  wattingDroneQueue.emplace_back(aircraft, place);
  return place < 0 ? rules.dump : rules.hover[size_t(place) % rules.hover.size()];
}

void LandingField::LeaveDumpQueue(const Ref<DroneHandler>& aircraft) {
  std::erase_if(wattingDroneQueue, [&](const auto& one) { return one.first == aircraft; });
}

Routine LandingField::Dispatch() {
  for (;;) {
    co_await GameSeconds(rules.gap);
    // In the player's pause an aircraft that is sent out would stay where it is, in the way of the next one.
    if (Time::PauseFactor() == 0) continue;
    auto& line = lines[size_t(turn)];
    if (!line.empty() && line[0]->IsReady()) {
      const Ref<DroneHandler> next = line[0];
      std::vector<AirCraftTarget> targets = FindWork(*next);
      // Whichever kind has its turn keeps it until there is something to fetch.
      if (targets.empty()) continue;
      line.pop_front();
      next->SetOut(std::move(targets));
      After(Clock::Game, 1, [this, kind = next->kind] { LineUp(kind); });
    }
    turn = turn == Kind::Drone ? Kind::Helicopter : Kind::Drone;
  }
}
