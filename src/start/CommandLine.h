#pragma once

#include "engine/File.h"

// What the game was asked to do when it was started. Reading it throws with one plain sentence.
struct CommandLine {
  // Another player: saves, preferences and caches live there. Empty takes the usual place.
  Path data;
  bool isHeadless = false;
  // Drives the game as a person would.
  Path script;
  // How many times faster than life the frames follow each other without a window.
  double speed = 1;
  int width = 1080, height = 1920;

  static CommandLine Read(std::span<const char* const> words);
};
