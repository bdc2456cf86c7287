#pragma once

#include "engine/Component.h"

// Puts another town, given as the text of a save, in place of the running one and starts the game with it. A text that
// can't be read changes nothing. The old town stays on disk until the new one stands: whoever is interrupted in between
// finds the old one again.
class ProgressSwitchController : public Component {
 public:
  struct Arguments {
    // The other town's save, as CaptureCurrentState() of a store writes it.
    std::string Data;
    bool HasStringFileData = false;
    // True to start the game again with the town that the store already holds.
    bool UseRemoteData = false;
    // The first is called when nothing of the old town runs any more, the second when the new town stands and is saved.
    std::function<void()> OnProgressSwitchSceneLoaded{}, OnProgressSwitchFinished{};
  };
  // Returns whether the switch has begun. It doesn't when the text is no save, or while another switch is under way.
  static bool StartSwitching(Arguments arguments);
  // Whether the text is the save of a town; the log says why not.
  static bool IsTown(std::string_view save);

  // The switch that is under way, if there is one.
  static inline Ref<ProgressSwitchController> instance;
  static constexpr const char* progressSceneName = "ProgressSwitch";

  explicit ProgressSwitchController(Arguments arguments) : arguments(std::move(arguments)) {}
  void OnCreate() override;

 private:
  void SwitchProgress();
  void Finish();

  Arguments arguments;
};
