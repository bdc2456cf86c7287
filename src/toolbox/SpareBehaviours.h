#pragma once

#include "engine/Camera.h"
#include "engine/Collider.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Model.h"
#include "engine/Widget.h"

// Looks at something, wherever that goes; the offset turns it on from there.
struct LookAtTransformTarget : Component {
  explicit LookAtTransformTarget(const Ref<Component>& target = {}, Vec3 offset = {})
      : target(target), offset(offset) {}
  void OnFrame() override { SetLookAt(); }
  void SetLookAt() {
    if (!target) return object->SetLocalTurn({});
    const Vec3 way = target->Position() - Position();
    if (way.x != 0 || way.z != 0) object->LookAlong({way.x, 0, way.z});
    object->SetLocalTurn(object->LocalTurn() + offset);
  }
  Ref<Component> target;
  const Vec3 offset;
};

// The card that names a new mayor grows when it is shown, and shrinks before it goes.
struct FTUEAppointTitle : Component {
  void OnCreate() override { originalScale = object->LocalScale(); }
  void OnEnable() override {
    object->SetLocalScale(0);
    Scale(this, originalScale, 0.5f).Ease(Ease::OutBack);
  }
  void DestroyWithAnimation() {
    StopTweens(this);
    Scale(this, 0, 0.3f).Ease(Ease::InBack).Then([self = Ref(this)] { self->Destroy(); });
  }
  Vec3 originalScale;
};

// Turns its front up to the camera; twice a second is enough, as cameras never turn.
struct LookAtCamera : Component {
  void OnFrame() override {
    if (++counter < 30) return;
    counter = 0;
    const Ref<Camera> camera = Camera::Active();
    if (!camera) return SetEnabled(false);
    const Vec3 way = camera->Position() - camera->Focus();
    object->LookAlong({way.x, 0, way.z});
    object->SetLocalTurn({-View::pitch, object->LocalTurn().y, 0});
  }

 private:
  int counter = 100;
};

// Keeps a thing equally large on the screen, however far away the camera is.
struct ScaleAndTranslateObject : Component {
  ScaleAndTranslateObject(const Ref<Camera>& camera, float scaleFactor = 1, float yOffset = 2)
      : camera(camera), scaleFactor(scaleFactor), yOffset(yOffset) {}
  void OnFirstFrame() override {
    if (!camera) {
      LogError("Orthographic camera reference is not set.");
      return SetEnabled(false);
    }
    initialSize = camera->size;
    initialScale = object->LocalScale();
  }
  void OnFrame() override {
    object->SetLocalScale(initialScale * (scaleFactor * camera->size / initialSize));
    SetPosition({Position().x, yOffset, Position().z});
  }

 private:
  const Ref<Camera> camera;
  const float scaleFactor, yOffset;
  float initialSize = 1;
  Vec3 initialScale;
};

// For a widget that is kept: each time it is shown it pops up, rises, fades and hides itself.
struct MoveUpAndFade : Component {
  void OnEnable() override {
    const Ref<Widget> widget = Find<Widget>();
    StopTweens(widget);
    widget->SetAlpha(1);
    object->SetLocalPosition({0, 0, 0});
    object->SetLocalScale({0, 0, 0});
    Scale(widget, 1, 0.1f).Delay(0.1f);
    MoveLocal(widget, {0, -100, 0}, 2).Delay(0.1f);
    Animate(widget, 1, 0, 1, [widget](float alpha) { widget->SetAlpha(alpha); })
        .Ease(Ease::Linear)
        .Delay(1.1f)
        .Then([widget] { widget->Hide(); });
  }
};

// Is always where something else is.
struct UIPositionFollower : Component {
  explicit UIPositionFollower(const Ref<Component>& objToFollowPosition) : objToFollowPosition(objToFollowPosition) {}
  void OnFrame() override {
    if (objToFollowPosition) SetPosition(objToFollowPosition->Position());
  }
  Ref<Component> objToFollowPosition;
};

// Many small copies of one model, scattered around it, that never stand still.
struct PrefabSpawner : Component {
  explicit PrefabSpawner(std::string model, int count = 50, float scatter = 10, float moveSpeed = 1)
      : model(std::move(model)), count(count), scatter(scatter), moveSpeed(moveSpeed) {}
  void OnFirstFrame() override {
    for (int i = 0; i < count; ++i) {
      things.push_back(Create<Model>(model));
      things.back()->object->SetLocalPosition(Anywhere(scatter));
    }
  }
  void OnFrame() override {
    for (const Ref<Model>& thing : things) {
      thing->object->SetLocalPosition(thing->object->LocalPosition() + Anywhere(1) * (moveSpeed * Time::Frame()));
    }
  }

 private:
  static Vec3 Anywhere(float reach) {
    Random& random = Engine::Get().random;
    const float x = random.Float(-reach, reach), y = random.Float(-reach, reach);
    return {x, y, random.Float(-reach, reach)};
  }
  const std::string model;
  const int count;
  const float scatter, moveSpeed;
  std::vector<Ref<Model>> things;
};

// Tells whether a vehicle may be set down here.
struct DetectTruck : TriggerArea {
  using TriggerArea::TriggerArea;
  bool canGenerateTruck() const { return IsEmpty(); }
};

// Takes another picture when a tutorial asks for it.
struct TutorialRelatedCustomLogic : Component {
  explicit TutorialRelatedCustomLogic(std::string image) : image(std::move(image)) {}
  void ChangeSprite() { Find<Image>()->SetIcon(image); }
  const std::string image;
};

struct Bramholt_Probability {
  // 0, 1 or 2, as often as the three weights say.
  static int GetProbality_ThreeNumber(float a, float b, float c) {
    const float drawn = Engine::Get().random.Float(0, a + b + c);
    return drawn < a ? 0 : drawn < a + b ? 1 : 2;
  }
};
