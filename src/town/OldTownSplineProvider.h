#pragma once

#include "engine/Spline.h"

// The ways of everything that collects trash at one plot, in the order in which a truck drives them: from the depot to
// the pick-up point, onward to the next crossing, to the dump yard's gate, to where it unloads, home; or from the
// crossing to the trash hub, and home from there.
struct TrashPilePathData {
  enum Leg { ToPickUp, Onward, ToGate, ToUnload, Home, ToHub, HubHome, Count };
  std::vector<Spline> listOfPath;
  // The first leg of the truck that waits before the depot.
  Spline fromWaiting;
  bool inUse = false;
};

// Finds the ways of a plot once and keeps them.
class OldTownSplineProvider {
 public:
  const TrashPilePathData& GetPathData(int plotId);
  // From the depot's door to where one truck waits for work.
  const Spline& waitingPath();

 private:
  std::map<int, TrashPilePathData> paths;
  Spline waiting;
};
