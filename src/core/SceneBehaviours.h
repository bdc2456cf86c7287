#pragma once

#include "engine/Camera.h"
#include "engine/Screen.h"
#include "engine/Sound.h"

// Small behaviours that can be put on things of a scene.

// Hides its object five seconds after it was shown, and tells so first.
class DisableAfterDelay : public Component {
 public:
  explicit DisableAfterDelay(std::function<void()> onTimerComplete = {})
      : onTimerComplete(std::move(onTimerComplete)) {}
  void OnEnable() override {
    timer.Stop();
    timer = After(Clock::Game, 5, [this] {
      if (onTimerComplete) onTimerComplete();
      Hide();
    });
  }

 private:
  const std::function<void()> onTimerComplete;
  Tween timer;
};

// Lets a camera show as much from side to side on every screen as on the one it was made for.
class OrthogonalCameraSizeHandler : public Component {
 public:
  OrthogonalCameraSizeHandler(Ref<Camera> camera, float sizeThere, Vec2 madeFor = {1080, 1920})
      : camera(camera), sizeThere(sizeThere), madeFor(madeFor) {}
  void OnCreate() override { SetCameraSize(); }
  void SetCameraSize() {
    camera->size = sizeThere * (madeFor.x / madeFor.y) / (float(Screen::Width()) / float(Screen::Height()));
  }

 private:
  const Ref<Camera> camera;
  const float sizeThere;
  const Vec2 madeFor;
};

// A sound of the world is heard only while its place can be seen.
class AudioSource_VisibleState : public Component {
 public:
  explicit AudioSource_VisibleState(Ref<Sound> sound) : sound(sound) {}
  void OnFrame() override {
    const Ref<Camera> camera = Camera::Active();
    sound->SetMuted(
        !camera || !Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(camera->ToScreen(Position())));
  }

 private:
  const Ref<Sound> sound;
};

// Finds one thing of the scene by a key of its own. The key is free again when the thing is gone.
class UniqueGameObject : public Component {
 public:
  explicit UniqueGameObject(std::string key) : key(std::move(key)) {}
  void OnCreate() override;
  // Empty, with an error logged, when there is none.
  static Ref<Object> Get(const std::string& key);

 private:
  const std::string key;
};
