#pragma once

#include "engine/Animator.h"
#include "engine/Log.h"

// Plays clips of the animator beside it one after the other, each with a pause before and after it.
class AnimationStateController : public Component {
 public:
  struct AnimationStep {
    std::string stateName;
    float startDelay = 0, endDelay = 0;
    std::function<void()> onStart, onEnd;
  };
  explicit AnimationStateController(std::vector<AnimationStep> animationSteps)
      : animationSteps(std::move(animationSteps)) {}
  void OnFirstFrame() override {
    if (!animationSteps.empty()) StartAnimationSequence();
  }
  // Begins again with the first step.
  void StartAnimationSequence() {
    if (!Find<Animator>()) return LogError("Animator not assigned!");
    StopRoutines();
    Start(Run());
  }
  // 0, with a warning, when there is no such clip.
  float GetAnimationClipLength(const std::string& name) const {
    const float length = Find<Animator>()->Length(name);
    if (length == 0) LogWarning("Animation clip '{}' not found!", name);
    return length;
  }
  Event<> onComplete;

 private:
  Routine Run() {
    for (size_t i = 0; i < animationSteps.size(); ++i) {
      const AnimationStep& step = animationSteps[i];
      co_await GameSeconds(step.startDelay);
      if (step.onStart) step.onStart();
      Find<Animator>()->Play(step.stateName);
      co_await GameSeconds(GetAnimationClipLength(step.stateName) + step.endDelay);
      if (step.onEnd) step.onEnd();
    }
    onComplete.Raise();
  }
  const std::vector<AnimationStep> animationSteps;
};
