#include <benchmark/benchmark.h>
#include <unistd.h>

#include "core/App.h"
#include "engine/Screen.h"
#include "start/Game.h"

// From the start of the game to the first tap that the town answers, at most 3 s; and one picture of the loading
// screen, which must leave room for 60 a second.
static const Path folder = std::filesystem::temp_directory_path() / fmt::format("startbench{}", getpid());

static void StartToFirstTap(benchmark::State& state) {
  double seconds = 0;
  for (auto _ : state) {
    Game game({.data = folder});
    const auto begin = std::chrono::steady_clock::now();
    for (seconds = 0; !App::IsGameInitialized; seconds += 1.0 / 60) game.engine.Frame(1.0f / 60);
    seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
  }
  state.counters["seconds"] = seconds;
  std::filesystem::remove_all(folder);
}
BENCHMARK(StartToFirstTap)->Unit(benchmark::kMillisecond);

static void DrawLoadingScreen(benchmark::State& state) {
  Game game({.data = folder});
  game.engine.RunFor(0.4f);
  for (auto _ : state) {
    game.engine.Frame(0.001f);
    benchmark::DoNotOptimize(Screen::Draw().pixels.data());
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(DrawLoadingScreen)->Unit(benchmark::kMillisecond)->Iterations(100);
