#pragma once

#include "engine/Widget.h"

// Shows one icon after the other in the image beside it.
class SpriteAnimator : public Component {
 public:
  struct Animation {
    std::string name = "Default";
    // Below 1 the first frame stays.
    int fps = 24;
    // After each pass over all frames, in seconds.
    float delay = 0;
    std::vector<std::string> frames;
  };
  SpriteAnimator(std::vector<Animation> animations, std::string playAnimationOnStart = "default",
                 bool defaultStartInLoop = true)
      : animations(std::move(animations)),
        playAnimationOnStart(std::move(playAnimationOnStart)),
        defaultStartInLoop(defaultStartInLoop) {}
  void OnEnable() override;
  void OnDisable() override { currentAnimation = nullptr; }

  // If this animation plays already, Play() lets it go on, and ForcePlay() begins it anew.
  void Play(const std::string& name, bool loop = true, int startFrame = 0);
  void ForcePlay(const std::string& name, bool loop = true, int startFrame = 0);
  // Begins at the frame that is shown now if one of the other animations is playing, otherwise at the wanted one.
  void SlipPlay(const std::string& name, int wantFrame, const std::vector<std::string>& otherNames);
  bool IsPlaying() const { return currentAnimation != nullptr; }
  bool IsPlaying(const std::string& name) const { return currentAnimation && currentAnimation->name == name; }
  int CurrentFrame() const { return currentFrame; }

  // 1 as it was drawn, -1 mirrored: towards a direction, or towards a place.
  int GetFacing() const { return facing; }
  void FlipTo(float direction);
  void FlipTo(Vec3 place) { FlipTo(place.x - Position().x); }

 private:
  const Animation* GetAnimation(const std::string& name) const;
  Routine Run(bool loop);
  void ShowFrame();
  void ShowIcon();

  const std::vector<Animation> animations;
  const std::string playAnimationOnStart;
  const bool defaultStartInLoop;
  const Animation* currentAnimation = nullptr;
  int currentFrame = 0, facing = 1;
  // The icon that is shown; it stays when the animation is over.
  std::string icon;
};
