#pragma once

#include "engine/PerGame.h"

// All that the developers' tools can do to the running game. Players' builds don't contain the tools: there the list
// stays empty.
struct DebugAction {
  std::string group, label;
  // None for a line that only shows its state.
  std::function<void()> action;
  // What stands beside the label, such as how many there are.
  std::function<std::string()> state{};

  static std::vector<DebugAction>& All();
  // For scripts, tests and tools. Throws for a label that nobody has.
  static void Perform(const std::string& label);

  // Shows or hides the developers' tools, as a long press on the game's version does. Remote values can only forbid
  // them.
  static void SetDebugModeEnable(bool newValue);
  static inline PerGame<bool> IS_GAME_DEBUG_MODE_ENABLE;
  static inline void (*onDebugModeChanged)(bool isOn) = nullptr;
};
