#include <benchmark/benchmark.h>
#include <unistd.h>

#include "save/ScopeExtensions.h"

// A late game: 40 areas with 1 MB of numbers, texts and records. Reading a value may take 50 ns, starting a save 5 ms
// and loading it 15 ms.
static void Fill(EnhancedScopedDataSystem& store) {
  const std::vector<std::map<std::string, double>> record(17, {{"level", 12}, {"capacity", 250.5}, {"speed", 1.25}});
  for (int area = 0; area < 40; ++area) {
    DataScope& scope = store.GetScope(fmt::format("area_{}", area));
    for (int i = 0; i < 50; ++i) {
      scope.SetValue(fmt::format("CurrentLevel_{}", i), i);
      scope.SetValue(fmt::format("RemainingTime_{}", i), i * 1.7);
      if (i % 2 == 0) scope.SetValue(fmt::format("DataToSave_{}", i), ToJsonText(record));
    }
  }
}

struct SavedGame {
  const SaveFileOptions options{.folder = std::filesystem::temp_directory_path() / fmt::format("savebench{}", getpid()),
                                .encryptionKey = AppStatic::DEFAULT_ENCRYPTION_CODE};
  EnhancedScopedDataSystem store{options};
  SavedGame() { Fill(store); }
  ~SavedGame() { std::filesystem::remove_all(options.folder); }
};

static void ReadValue(benchmark::State& state) {
  EnhancedScopedDataSystem& store = AppStatic::DataSystem();
  Fill(store);
  DumpYardExtension::SetDumpYardValue("DumpYard_CurrentLevel", 5);
  for (auto _ : state) benchmark::DoNotOptimize(DumpYardExtension::GetDumpYardValue<int>("DumpYard_CurrentLevel"));
  store.ClearAll();
}
BENCHMARK(ReadValue);

// What the game's own thread does for a background save. The rest isn't timed.
static void StartSave(benchmark::State& state) {
  SavedGame game;
  for (auto _ : state) {
    game.store.SaveSystemAsync(true);
    state.PauseTiming();
    while (game.store.IsSaving()) MainThread::RunPosted();
    state.ResumeTiming();
  }
}
BENCHMARK(StartSave)->Unit(benchmark::kMillisecond)->Iterations(50);

static void SaveAtOnce(benchmark::State& state) {
  SavedGame game;
  for (auto _ : state) game.store.SaveSystem(true);
  state.SetBytesProcessed(state.iterations() * int64_t(game.store.CaptureCurrentState().size()));
}
BENCHMARK(SaveAtOnce)->Unit(benchmark::kMillisecond);

static void LoadSave(benchmark::State& state) {
  SavedGame game;
  game.store.SaveSystem(true);
  for (auto _ : state) EnhancedScopedDataSystem store(game.options);
  state.SetBytesProcessed(state.iterations() * int64_t(game.store.CaptureCurrentState().size()));
}
BENCHMARK(LoadSave)->Unit(benchmark::kMillisecond);
