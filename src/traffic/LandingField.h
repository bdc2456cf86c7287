#pragma once

#include "traffic/DroneHandler.h"

// Where aircraft are parked, drones in one line and helicopters in another, and who sends them out in turn. Depot and
// municipality have one each, told apart by their rules.
class LandingField : public Component {
 public:
  struct Rules {
    // Its name on the map of the town.
    std::string site;
    // Where all drop their load, and where the others hover meanwhile.
    Vec3 dump;
    std::vector<Vec3> hover;
    // Seconds between two that leave.
    float gap;
    // What the next aircraft shall fetch; empty if there is nothing.
    std::function<std::vector<AirCraftTarget>(const DroneHandler&)> findWork;
    // Called when an aircraft has dropped its load: pays for the load and shows the pay at that component.
    std::function<void(DroneHandler::Kind, const Ref<Component>& where)> onDumped;
    // The scope of the save that keeps unfinished trips.
    const char* scope;
  };
  explicit LandingField(Rules rules) : rules(std::move(rules)) {}
  void OnCreate() override;
  // To be called once all are parked: sends out again those that were on a trip when the game was saved.
  void Init();

  // Makes new aircraft, parked behind the others.
  template <class T>
  void Spawn(int quantity) {
    for (; quantity > 0; --quantity) AddAircraft(Create<T>());
  }
  // Whether an aircraft is parked and could set out.
  bool IsAnyReady() const;
  int Count(DroneHandler::Kind kind) const { return int(lines[size_t(kind)].size()); }

  // --- For its aircraft
  Vec3 FreePlace(DroneHandler::Kind kind) const { return Place(kind, Count(kind)); }
  // An aircraft comes home and joins the line. Returns its place there.
  Vec3 Park(const Ref<DroneHandler>& aircraft);
  // All parked aircraft move up, and the first one charges.
  void LineUp(DroneHandler::Kind kind);
  // Returns where the aircraft shall wait, or drop its load if nobody is before it.
  Vec3 JoinDumpQueue(const Ref<DroneHandler>& aircraft);
  bool IsFirstToDump(const Ref<DroneHandler>& aircraft) const { return wattingDroneQueue.front().first == aircraft; }
  void LeaveDumpQueue(const Ref<DroneHandler>& aircraft);
  std::vector<AirCraftTarget> FindWork(const DroneHandler& aircraft) const { return rules.findWork(aircraft); }
  Vec3 DumpPoint() const { return rules.dump; }
  void OnDumped(DroneHandler& aircraft) { rules.onDumped(aircraft.kind, &aircraft); }

 private:
  void AddAircraft(const Ref<DroneHandler>& aircraft);
  void SaveTrips();
  Routine Dispatch();
  Vec3 Place(DroneHandler::Kind kind, int number) const;

  const Rules rules;
  std::vector<Ref<DroneHandler>> all;
  std::array<std::deque<Ref<DroneHandler>>, 2> lines;
  // Aircraft that wait to drop their load, each with the number of the place where it hovers: -1 if none was before it.
  std::deque<std::pair<Ref<DroneHandler>, int>> wattingDroneQueue;
  DroneHandler::Kind turn = DroneHandler::Kind::Drone;
};
