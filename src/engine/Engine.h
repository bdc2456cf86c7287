#pragma once

#include "engine/Component.h"
#include "engine/Random.h"

struct EngineOptions {
  // Saves, preferences and caches of this player live here.
  std::filesystem::path data;
  uint64_t seed = 1;
  // Seconds since 1970 at the start; 0 takes the computer's clock.
  double startTime = 0;
  // Without a window every frame is 1/60 s on all clocks.
  bool headless = true;
  int width = 1080, height = 1920;
};

// One function builds a scene: it only creates and wires. Hooks wait until it returns and the old scene is gone.
struct SceneEntry {
  int index;
  std::string name;
  std::function<void(Object& scene)> build;
};

// A scene on its way: it waits at 0.9 until it may be activated, while the old one goes on.
struct SceneLoad {
  float progress = 0;
  bool mayActivate = true;
  bool isDone = false;
  const SceneEntry* scene = nullptr;
};

// Where other parts of the engine take their turn in a frame. Between them run, in this order: first-frame hooks, frame
// hooks and routines (after Triggers), tweens and delayed calls (after Clips), late hooks and destruction.
enum class FrameStep { Input, Triggers, Clips };

// The frame loop and what belongs to the whole process. One lives at a time.
class Engine {
 public:
  explicit Engine(EngineOptions options);
  ~Engine();
  static Engine& Get();
  static bool IsRunning() { return running != nullptr; }

  const EngineOptions options;
  // All chance of the game comes from here.
  Random random;

  // What lives in the process outlasts every scene.
  Object& Process() { return *process; }
  Object& Scene() { return *scene; }
  const std::string& SceneName() const { return scene->name; }

  void AddScene(int index, std::string name, std::function<void(Object& scene)> build);
  // The scene changes at the end of the frame; the last request counts. An unknown one throws.
  void LoadScene(int index);
  void LoadScene(std::string_view name);
  std::shared_ptr<SceneLoad> LoadSceneSlowly(int index);
  std::shared_ptr<SceneLoad> LoadSceneSlowly(std::string_view name);
  Event<std::string> onSceneLoaded;
  // The old scene still stands: the last moment to store what it knows.
  Event<> onSceneEnding;

  void At(FrameStep step, std::function<void()> call);

  // One turn of the loop. Game time goes on by these seconds times the game's speed.
  void Frame(float seconds);
  // Frames of 1/60 s, for tests and scripts.
  void RunFor(float seconds);

  // A paused game stands still: all hear of it, then no frame comes until it goes on.
  void SetPaused(bool paused);
  bool IsPaused() const { return isPaused; }
  // Raised after all components have heard of the pause or its end.
  Event<bool> onPaused;
  // False when another window comes to the front: time to save. The game goes on meanwhile.
  Event<bool> onFocus;
  // Ends the game after the current frame. Signal handlers may call it too.
  void Quit() { wantsToQuit = true; }
  bool WantsToQuit() const { return wantsToQuit; }

 private:
  std::shared_ptr<SceneLoad> StartLoading(const SceneEntry& scene);
  const SceneEntry& FindScene(const std::function<bool(const SceneEntry&)>& is, const std::string& wanted) const;
  void StepSceneLoads();
  void ChangeScene(const SceneEntry& next);

  static Engine* running;
  void Run(FrameStep step);
  Object* process;
  Object* scene;
  std::array<std::vector<std::function<void()>>, 3> steps;
  std::deque<SceneEntry> scenes;
  std::shared_ptr<SceneLoad> loading;
  bool isPaused = false;
  std::atomic<bool> wantsToQuit = false;
};
