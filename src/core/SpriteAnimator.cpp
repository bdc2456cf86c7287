#include "core/SpriteAnimator.h"

#include "engine/Log.h"

void SpriteAnimator::OnEnable() {
  if (!playAnimationOnStart.empty()) Play(playAnimationOnStart, defaultStartInLoop);
}

const SpriteAnimator::Animation* SpriteAnimator::GetAnimation(const std::string& name) const {
  const auto found =
      std::find_if(animations.begin(), animations.end(), [&](const Animation& one) { return one.name == name; });
  return found == animations.end() ? nullptr : &*found;
}

void SpriteAnimator::Play(const std::string& name, bool loop, int startFrame) {
  if (!GetAnimation(name)) LogWarning("could not find animation: {}", name);
  if (!IsPlaying(name)) ForcePlay(name, loop, startFrame);
}

void SpriteAnimator::ForcePlay(const std::string& name, bool loop, int startFrame) {
  const Animation* animation = GetAnimation(name);
  if (!animation || animation->frames.empty()) return;
  currentAnimation = animation;
  currentFrame = std::clamp(startFrame, 0, int(animation->frames.size()) - 1);
  ShowFrame();
  StopRoutines();
  if (animation->fps > 0) Start(Run(loop));
}

void SpriteAnimator::SlipPlay(const std::string& name, int wantFrame, const std::vector<std::string>& otherNames) {
  const bool goesOn =
      currentAnimation && std::find(otherNames.begin(), otherNames.end(), currentAnimation->name) != otherNames.end();
  Play(name, true, goesOn ? currentFrame : wantFrame);
}

void SpriteAnimator::ShowFrame() { Find<Image>()->SetIcon(currentAnimation->frames[size_t(currentFrame)]); }

Routine SpriteAnimator::Run(bool loop) {
  const Animation& animation = *currentAnimation;
  const int last = int(animation.frames.size()) - 1;
  const float frameTime = 1 / float(animation.fps);
  float timer = 0;
  while (loop || currentFrame < last) {
    co_await NextFrame();
    timer += Time::Frame();
    for (; timer >= frameTime; timer -= frameTime) {
      const bool isPassOver = currentFrame == last;
      if (isPassOver && animation.delay > 0) co_await GameSeconds(animation.delay);
      currentFrame = isPassOver ? (loop ? 0 : last) : currentFrame + 1;
    }
    ShowFrame();
  }
  currentAnimation = nullptr;
}
