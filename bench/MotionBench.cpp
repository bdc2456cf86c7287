#include <benchmark/benchmark.h>

#include "engine/Collider.h"
#include "engine/Engine.h"
#include "engine/GridPath.h"

// A citizen's walk through the whole town, round its blocks.
static void FindWayThroughTown(benchmark::State& state) {
  GridPath ground({0, 0, 0}, 2, 220, 120);
  ground.Open(GroundBox::From({220, 0, 120}, {440, 240}), 1);
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 5; ++column) {
      ground.Close(GroundBox::From({50 + float(column) * 80, 0, 32 + float(row) * 56}, {62, 38}));
    }
  }
  for (auto _ : state) benchmark::DoNotOptimize(ground.FindPath({5, 0, 5}, {420, 0, 230}, 1));
}
BENCHMARK(FindWayThroughTown)->Unit(benchmark::kMicrosecond);

// What one truck spends on looking ahead among so many others.
static void LookAhead(benchmark::State& state) {
  Engine engine{{}};
  std::vector<Ref<Collider>> trucks;
  for (int i = 0; i < state.range(0); ++i) {
    trucks.push_back(engine.Scene().Create<Collider>(Vec2{3, 8}));
    trucks.back()->SetPosition({float(i % 10) * 30, 0, float(i / 10) * 30});
  }
  size_t i = 0;
  for (auto _ : state) {
    const Object* truck = trucks[i++ % trucks.size()]->object;
    benchmark::DoNotOptimize(CastRay(truck->Position(), {0, 0, 1}, 10, ~0u, truck));
  }
}
BENCHMARK(LookAhead)->Arg(30);
