#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "town/TownMap.h"

// A truck goes from its depot to each plot, on to the dump yard and home, and to the trash hub and home. It never jumps
// and never turns on the spot.
TEST(RoadMap, EveryLegGoesOnWhereTheLastOneEnds) {
  Engine engine{{}};
  engine.Scene().Create<TownMap>();
  using Leg = TrashPilePathData;
  OldTownSplineProvider provider;
  for (int plot = 0; plot < TownMap::plotCount; ++plot) {
    const std::vector<Spline>& legs = provider.GetPathData(plot).listOfPath;
    for (const auto& [leg, next] : std::vector<std::pair<int, int>>{{Leg::ToPickUp, Leg::Onward},
                                                                    {Leg::Onward, Leg::ToGate},
                                                                    {Leg::ToGate, Leg::ToUnload},
                                                                    {Leg::ToUnload, Leg::Home},
                                                                    {Leg::Onward, Leg::ToHub},
                                                                    {Leg::ToHub, Leg::HubHome}}) {
      const Spline &one = legs[size_t(leg)], &other = legs[size_t(next)];
      EXPECT_LT((one.Points().back() - other.Points().front()).Length(), 0.1f) << "plot " << plot << ", leg " << next;
      EXPECT_GT(Dot(one.DirectionAt(one.Length()), other.DirectionAt(0)), 0.9f) << "plot " << plot << ", leg " << next;
    }
  }
  EXPECT_LT(provider.waitingPath().Length(), 30);
}
