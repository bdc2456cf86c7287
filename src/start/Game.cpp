#include "start/Game.h"

#include <unistd.h>

#include "engine/Content.h"
#include "engine/Preferences.h"
#include "engine/Sound.h"
#include "engine/Texts.h"
#include "save/AppStatic.h"
#include "start/GameScene.h"
#include "start/IntroScene.h"
#include "start/LoadingScene.h"
#include "start/PrestigeLoadingScreen.h"

// Creates the folder if it is missing. Throws when it can't be written.
static const Path& Prepare(const Path& folder) {
  std::error_code failure, ignored;
  std::filesystem::create_directories(folder, failure);
  if (!std::filesystem::is_directory(folder, ignored) || access(folder.c_str(), W_OK | X_OK) != 0) {
    throw std::runtime_error(
        Tr("start", "no_folder", folder.string(), failure ? failure.message() : std::strerror(errno)));
  }
  return folder;
}

// After a start with sudo some files may belong to somebody else. The game doesn't start then, as it would begin anew
// in their place.
static void CheckRights(const Path& folder) {
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (access(entry.path().c_str(), R_OK) != 0 && errno == EACCES)
      throw std::runtime_error(Tr("start", "closed_save", entry.path().string() + ": " + std::strerror(EACCES)));
  }
}

Game::Game(EngineOptions options) : lock(Prepare(options.data)), engine(options) {
  if (!lock.IsHeld()) {
    throw std::runtime_error(Tr("start", "in_use", options.data.string()));
  }
  if (std::error_code ignored; !std::filesystem::is_directory(Content::Folder(), ignored)) {
    throw std::runtime_error("the folder content/ is missing; it belongs beside the program or in a folder above it");
  }
  CheckRights(options.data);
  DeleteStaleTemporaries(options.data);
  Preferences::Get().Open(options.data / "preferences.json");
  AppStatic::Open(options.data);
  engine.AddScene(0, "Loading", BuildLoadingScene);
  engine.AddScene(1, "MainGame_Latest", BuildGameScene);
  engine.AddScene(2, "MainGame_P4", BuildGameScene);
  engine.AddScene(3, "LoadingPrestige", BuildPrestigeLoadingScene);
  engine.AddScene(4, "Intro", BuildIntroScene);
  engine.AddScene(5, "ProgressSwitch", BuildProgressSwitchScene);
  engine.LoadScene(0);
  if (!options.headless) Sound::OpenDevice();
}

Game::~Game() { Sound::CloseDevice(); }

Path Game::DefaultFolder() {
  const char* shared = std::getenv("XDG_DATA_HOME");
  if (shared && *shared == '/') return Path(shared) / "vellumtide";
  const char* home = std::getenv("HOME");
  if (!home || !*home)
    throw std::runtime_error("there is no home folder to keep the game's data in; choose one with --data DIR");
  return Path(home) / ".local/share/vellumtide";
}
