#pragma once

#include "engine/Camera.h"
#include "engine/Engine.h"
#include "engine/Screen.h"
#include "engine/Sound.h"
#include "engine/Widget.h"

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

// Moves a camera with one finger, faster the farther the finger is from where it went down.
class CameraTouchMovement : public Component {
 public:
  explicit CameraTouchMovement(float dragSpeed = 2) : dragSpeed(dragSpeed) {}
  void OnFrame() override;

 private:
  const float dragSpeed;
};

// Moves a camera along with the mouse while its button is down.
class CameraDrag : public Component {
 public:
  explicit CameraDrag(float dragSpeed = 2) : dragSpeed(dragSpeed) {}
  void OnFrame() override;

 private:
  const float dragSpeed;
};

// Keeps what stands in it clear of notches and bars, within something that covers the whole screen.
class SafeArea : public Widget {
 public:
  void OnCreate() override;
};

// Tells when its thing comes into view and when nothing of it is seen any more.
class VisibilityState : public Component {
 public:
  void OnFrame() override;
  bool isVisible = true;
  Event<> onVisible, onInVisible;
};

// A sound of the world is heard only while its thing can be seen.
class AudioSource_VisibleState : public VisibilityState {
 public:
  explicit AudioSource_VisibleState(Ref<Sound> sound) : sound(sound) {}
  void OnCreate() override {
    onVisible.Add(this, [this] { sound->SetMuted(false); });
    onInVisible.Add(this, [this] { sound->SetMuted(true); });
  }

 private:
  const Ref<Sound> sound;
};

// Loads the game's scene in its first frame.
class SceneSwitch : public Component {
 public:
  void OnFirstFrame() override { Engine::Get().LoadScene(1); }
};

// Functions that destroy a thing, for events to call.
class UsefulActions : public Component {
 public:
  void DestroyGO() { Destroy(); }
  static void DestroyGO(const Ref<Object>& thing) { thing->Destroy(); }
  void DestroyWithDelay(float seconds) {
    After(Clock::Game, seconds, [this] { Destroy(); });
  }
};

// Finds one thing of the scene by a key of its own. The key is free again when the thing is gone.
class UniqueGameObject : public Component {
 public:
  explicit UniqueGameObject(std::string key) : key(std::move(key)) {}
  void OnCreate() override;
  void OnDestroy() override { Remove(object); }
  // Empty, with an error logged, when there is none.
  static Ref<Object> Get(const std::string& key);
  // Enters a thing that has no such component. Throws when the key is taken.
  static void Add(const std::string& key, const Ref<Object>& thing);
  // Answers whether the key was there.
  static bool Remove(const std::string& key) { return Mapping().erase(key) > 0; }
  // Removes the thing under all its keys.
  static void Remove(const Ref<Object>& thing);
  static std::map<std::string, Ref<Object>>& Mapping();

 private:
  const std::string key;
};
