#pragma once

#include "engine/Animator.h"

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
  // From the first step again.
  void StartAnimationSequence() {
    StopRoutines();
    Start(Run());
  }
  Event<> onComplete;

 private:
  Routine Run() {
    for (size_t i = 0; i < animationSteps.size(); ++i) {
      const AnimationStep& step = animationSteps[i];
      co_await GameSeconds(step.startDelay);
      if (step.onStart) step.onStart();
      const Ref<Animator> animator = Find<Animator>();
      animator->Play(step.stateName);
      co_await GameSeconds(animator->Length(step.stateName) + step.endDelay);
      if (step.onEnd) step.onEnd();
    }
    onComplete.Raise();
  }
  const std::vector<AnimationStep> animationSteps;
};
