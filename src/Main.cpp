#include "core/App.h"
#include "core/DebugAction.h"
#include "engine/Screen.h"
#include "engine/Script.h"
#include "engine/Texts.h"
#include "engine/Window.h"
#include "platform/Journal.h"
#include "platform/ServiceDialog.h"
#include "start/CommandLine.h"
#include "start/Game.h"
#include "start/LoadingPicture.h"
#include "tutorials/StepTutorial.h"

// When the system or a terminal ends the game, it still pauses and saves first.
static void EndOnSignals() {
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
    std::signal(signal, [](int) {
      if (Engine::IsRunning()) Engine::Get().Quit();
    });
  }
  // A file that may not grow any more is a failed write, which the player hears of, and not the end.
  std::signal(SIGXFSZ, SIG_IGN);
}

// Shows in a window why the game can't go on: a player who started it from the desktop sees no terminal.
static void ShowProblem(const EngineOptions& options, const std::string& problem) {
  Engine engine(options);
  Window window(engine);
  Ui::Root(Layer::System).Create<LoadingPicture>()->CoverScreen();
  ServiceDialog::Ask({"warning", Tr("start", "title"), problem, {Tr("start", "close")}},
                     [&](int, const std::string&) { engine.Quit(); });
  while (!engine.WantsToQuit()) window.Turn();
}

// How often analytics was told of what.
static void PrintReports() {
  std::map<std::string, int> counts;
  for (const Journal::Entry& entry : Journal::Entries()) ++counts[entry.name];
  for (const auto& [name, count] : counts) fmt::print("report: {} {}\n", count, name);
  // The script's next line may kill the game.
  std::fflush(stdout);
}

static void Play(const CommandLine& line, const EngineOptions& options) {
  Game game(options);
  EndOnSignals();
  Script script(game);
  StepTutorial::arePlayed = line.script.empty();
  script.lines["tutorials"] = [] { StepTutorial::arePlayed = true; };
  script.lines["reports"] = PrintReports;
  // What developers can do to a town waits until there is one.
  for (const DebugAction& one : DebugAction::All()) {
    script.lines["do " + one.label] = [&] {
      while (!App::IsGameInitialized && !game.engine.WantsToQuit()) script.Wait(0.1f);
      if (!game.engine.WantsToQuit()) DebugAction::Perform(one.label);
    };
  }
  if (!options.headless) {
    Window window(game);
    script.frame = [&] { window.Turn(); };
    if (!line.script.empty()) script.Run(line.script);
    while (!game.engine.WantsToQuit()) window.Turn();
  } else if (!line.script.empty()) {
    auto next = std::chrono::steady_clock::now();
    script.frame = [&] {
      next += std::chrono::nanoseconds(int64_t(1e9 / 60 / line.speed));
      std::this_thread::sleep_until(next);
      game.engine.Frame(1.0f / 60);
    };
    script.Run(line.script);
  } else {
    const Path picture = options.data / "picture.png";
    script.Wait(60);
    script.Shot(picture);
    fmt::print("{}a minute was played without a window. This is how it looks now: {}\n",
               Window::HasDisplay() ? "" : "There is no display, so ", picture.string());
  }
}

static void Start(const CommandLine& line) {
  EngineOptions options;
  options.data = line.data.empty() ? Game::DefaultFolder() : line.data;
  options.headless = line.isHeadless || !Window::HasDisplay();
  // Scripts keep the usual seed, so that the same happens each time.
  if (!options.headless && line.script.empty()) options.seed = std::random_device()();
  options.width = line.width;
  options.height = line.height;
  // The system's language, until the player's own choice is known.
  Texts::Select(Texts::SystemLanguage());
  try {
    Play(line, options);
  } catch (const std::exception& problem) {
    // If the window fails, too, the terminal still shows the problem.
    if (!options.headless && line.script.empty())
      Guard(nullptr, "the window that tells why", [&] { ShowProblem(options, problem.what()); });
    throw;
  }
}

int main(int count, char** words) {
  try {
    Start(CommandLine::Read({words + 1, size_t(std::max(0, count - 1))}));
    return 0;
  } catch (const std::exception& problem) {
    fmt::print(stderr, "vellumtide: {}\n", problem.what());
    return 1;
  }
}
