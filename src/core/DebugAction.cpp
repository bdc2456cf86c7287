/*
 * Keeps the one list of developers' actions, runs an action by its label, and switches the tools
 * through a hook that may be null.
 */
#include "core/DebugAction.h"

#include "engine/Log.h"
#include "platform/RemoteValues.h"

std::vector<DebugAction>& DebugAction::All() {
  // Built at the first call, so static objects in other files can add to it whatever the order of
  // their construction.
  static std::vector<DebugAction> all;
  return all;
}

void DebugAction::Perform(const std::string& label) {
  const auto found = std::ranges::find(All(), label, &DebugAction::label);
  if (found == All().end()) throw std::invalid_argument(fmt::format("there is no developers' action \"{}\"", label));
  // An action without a function only has a state to tell.
  found->action ? found->action() : LogWarning("{} {}", label, found->state());
}

void DebugAction::SetDebugModeEnable(bool newValue) {
  // Either refusal returns before the flag changes.
  if (!onDebugModeChanged) return LogInfo("Debug panel is not included in this build (GAME_DEBUG_ENABLE is off)");
  if (!RemoteValues::Flag("debug_button_enable", true)) return LogWarning("Remote values forbid the debug panel here");
  IS_GAME_DEBUG_MODE_ENABLE = newValue;
  onDebugModeChanged(newValue);
}
