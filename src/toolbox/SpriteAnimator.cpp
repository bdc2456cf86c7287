/*
 * Plays named lists of icons in the image beside it. The play methods end in ForcePlay(), which
 * picks the animation, shows its first wanted frame and starts Run(), the routine that moves
 * currentFrame on with time. currentAnimation points into the constant list and is null when
 * nothing plays, which is how the other methods tell.
 */
#include "toolbox/SpriteAnimator.h"

#include "engine/Log.h"
#include "engine/Screen.h"

void SpriteAnimator::OnEnable() {
  if (!playAnimationOnStart.empty()) Play(playAnimationOnStart, defaultStartInLoop);
}

const SpriteAnimator::Animation* SpriteAnimator::GetAnimation(const std::string& name) const {
  const auto found =
      std::find_if(animations.begin(), animations.end(), [&](const Animation& one) { return one.name == name; });
  return found == animations.end() ? nullptr : &*found;
}

void SpriteAnimator::Play(const std::string& name, bool loop, int startFrame) {
  // An unknown name only brings this warning: ForcePlay() then returns early, and what was playing
  // goes on.
  if (!GetAnimation(name)) LogWarning("could not find animation: {}", name);
  if (!IsPlaying(name)) ForcePlay(name, loop, startFrame);
}

void SpriteAnimator::ForcePlay(const std::string& name, bool loop, int startFrame) {
  const Animation* animation = GetAnimation(name);
  if (!animation) return;
  // The old routine must end first, or two of them would move the same currentFrame.
  StopRoutines();
  currentAnimation = animation->frames.empty() ? nullptr : animation;
  if (!currentAnimation) return;
  // With four frames, a start at 9 becomes 3.
  currentFrame = std::clamp(startFrame, 0, int(animation->frames.size()) - 1);
  ShowFrame();
  Start(Run(loop));
}

void SpriteAnimator::SlipPlay(const std::string& name, int wantFrame, const std::vector<std::string>& otherNames) {
  const bool goesOn =
      currentAnimation && std::find(otherNames.begin(), otherNames.end(), currentAnimation->name) != otherNames.end();
  // currentFrame is read here, before Play() can change it.
  Play(name, true, goesOn ? currentFrame : wantFrame);
}

void SpriteAnimator::FlipTo(float direction) {
  const int next = direction < 0 ? -1 : 1;
  if (std::exchange(facing, next) != next && !icon.empty()) ShowIcon();
}

static Picture Mirrored(Picture picture) {
  // The picture came by value, so turning its rows round leaves the caller's own as it was.
  for (int y = 0; y < picture.height; ++y) std::reverse(picture.Row(y), picture.Row(y) + picture.width);
  return picture;
}

void SpriteAnimator::ShowFrame() {
  icon = currentAnimation->frames[size_t(currentFrame)];
  ShowIcon();
}

void SpriteAnimator::ShowIcon() {
  const Ref<Image> image = Find<Image>();
  image->SetIcon(icon);
  const int pixels = int(std::min(image->Size().x, image->Size().y) * Screen::Unit());
  image->SetPicture(facing > 0 ? nullptr : std::make_shared<Picture>(Mirrored(FindIcon(icon, std::max(1, pixels)))));
}

Routine SpriteAnimator::Run(bool loop) {
  const Animation& animation = *currentAnimation;
  const int last = int(animation.frames.size()) - 1;
  // Below 1 the time per frame is so long that the timer doesn't reach it, which also avoids
  // dividing by 0.
  const float frameTime = animation.fps < 1 ? std::numeric_limits<float>::max() : 1 / float(animation.fps);
  float timer = 0;
  while (loop || currentFrame < last) {
    co_await NextFrame();
    timer += Time::Frame();
    if (timer < frameTime) continue;
    // A slow frame may skip icons: at 10 a second, 0.25 seconds move on by two and leave about
    // 0.05 for later. Only the last one reached is shown.
    for (; timer >= frameTime; timer -= frameTime) {
      const bool isPassOver = currentFrame == last;
      if (isPassOver && animation.delay > 0) co_await GameSeconds(animation.delay);
      currentFrame = isPassOver ? (loop ? 0 : last) : currentFrame + 1;
    }
    ShowFrame();
  }
  currentAnimation = nullptr;
}
