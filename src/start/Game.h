#pragma once

#include "engine/Engine.h"
#include "engine/File.h"

// The whole game, started the same way for a player, a script and a test: Game game({.data = folder, .seed = 7}).
// Throws with one plain sentence when the folder can't be used.
class Game {
 public:
  explicit Game(EngineOptions options);
  ~Game();
  operator Engine&() { return engine; }

  // Where a player's data lives unless told otherwise.
  static Path DefaultFolder();

 private:
  FolderLock lock;

 public:
  Engine engine;
};
