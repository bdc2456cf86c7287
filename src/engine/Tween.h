#pragma once

#include "engine/Math.h"
#include "engine/Ref.h"
#include "engine/Routine.h"
#include "engine/Time.h"

class Component;

enum class Ease : uint8_t {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  OutBounce,
  OutElastic
};
float Apply(Ease ease, float part);

// A change that takes time, or a call that comes later: the handle by which it is made more exact and stopped. It goes
// silently when its owner does. Tweens are stepped in order of making, so the later one wins a shared value.
class Tween {
 public:
  // Unless told otherwise: game time, ease OutQuad, no delay, once.
  Tween& Ease(::Ease ease);
  Tween& On(Clock clock);
  Tween& Delay(float seconds);
  // Runs so many times in all, for ever with -1; back and forth turns round at each end.
  Tween& Repeat(int times, bool backAndForth = false);
  // Runs when it is over, not when it is stopped.
  Tween& Then(std::function<void()> call);

  void Stop();
  // Jumps to its end and runs what comes then.
  void Finish();
  bool IsRunning() const;

  auto operator co_await() const {
    return Until([tween = *this] { return !tween.IsRunning(); });
  }

  struct State;

 private:
  friend struct Tweens;
  std::shared_ptr<State> state;
};

struct Tweens {
  // Calls step with the eased part, 0 to 1, each frame; the last call has exactly 1.
  static Tween Run(const Entity* owner, float seconds, std::function<void(float part)> step);
  static Tween After(const Entity* owner, Clock clock, float seconds, std::function<void()> call);
  static Tween Every(const Entity* owner, Clock clock, float first, float period, std::function<void()> call);
  // Ends all of the owner's changes; its delayed and repeating calls stay.
  static void StopAllOf(const Entity* owner);
  static bool HasAny(const Entity* owner);
  static void Step();
  static void Clear();
};

// An effect belongs to what it changes: it ends with that object, not with who started it.
Tween Animate(const Ref<Component>& owner, float from, float to, float seconds, std::function<void(float)> set);
Tween Move(const Ref<Component>& what, Vec3 to, float seconds);
Tween MoveLocal(const Ref<Component>& what, Vec3 to, float seconds);
Tween Scale(const Ref<Component>& what, Vec3 to, float seconds);
Tween Scale(const Ref<Component>& what, float to, float seconds);
Tween Turn(const Ref<Component>& what, Vec3 degrees, float seconds);
// To look along a direction over the ground, the shorter way round.
Tween TurnAlong(const Ref<Component>& what, Vec3 direction, float seconds);

// Ends all changes that run on it, where they are; its delayed and repeating calls stay.
void StopTweens(const Ref<Component>& what);
bool HasTweens(const Ref<Component>& what);
