#pragma once

#include "engine/Component.h"

// Puts another town, given as the text of a save, in place of the running one and starts the game with it. A text that
// can't be read changes nothing. The old town stays on disk until the new one stands: whoever is interrupted in between
// finds the old one again.
class ProgressSwitchController : public Component {
 public:
  struct Arguments {
    // What CaptureCurrentState() of a store gives.
    std::string Data;
    bool HasStringFileData = false;
    // Only start again, with what the store holds.
    bool UseRemoteData = false;
    // When nothing of the old town runs any more, and when the new one stands and is saved.
    std::function<void()> OnProgressSwitchSceneLoaded{}, OnProgressSwitchFinished{};
  };
  // Answers whether it has begun. False when the text is no save, and while another switch is under way.
  static bool StartSwitching(Arguments arguments);
  // Whether the text is the save of a town; the log says why not.
  static bool IsTown(std::string_view save);

  // The one that is under way.
  static inline Ref<ProgressSwitchController> instance;
  static constexpr const char* progressSceneName = "ProgressSwitch";

  explicit ProgressSwitchController(Arguments arguments) : arguments(std::move(arguments)) {}
  void OnCreate() override;

 private:
  void SwitchProgress();
  void Finish();

  Arguments arguments;
};
