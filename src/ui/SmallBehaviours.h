#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Camera.h"
#include "engine/Collider.h"
#include "engine/Engine.h"
#include "engine/Model.h"
#include "engine/Widget.h"

// What single things of a scene do all the time: bob, turn, follow, wait in a row.

// Bobs up and down around the height at which it was first seen.
struct FloatingObject : Component {
  explicit FloatingObject(float floatRange = 1, float floatSpeed = 1) : floatRange(floatRange), floatSpeed(floatSpeed) {}
  void OnFirstFrame() override { height = object->LocalPosition().y; }
  void OnFrame() override {
    const Vec3 at = object->LocalPosition();
    object->SetLocalPosition({at.x, height + floatRange * float(std::sin(Time::Now(Clock::Game) * floatSpeed)), at.z});
  }
  const float floatRange, floatSpeed;

 private:
  float height = 0;
};

// Turns on and on, in degrees a second about each axis.
struct RotateMe : Component {
  explicit RotateMe(Vec3 speed) : speed(speed) {}
  void OnFrame() override { object->SetLocalTurn(object->LocalTurn() + speed * Time::Frame()); }
  const Vec3 speed;
};
struct ConstantRotation : RotateMe {
  explicit ConstantRotation(float speed = 1) : RotateMe({0, 0, speed}) {}
};

// Looks at something, wherever that goes; the offset turns it on from there.
struct LookAtTransformTarget : Component {
  explicit LookAtTransformTarget(const Ref<Component>& target = {}, Vec3 offset = {}) : target(target), offset(offset) {}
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

// Shows its front to the camera.
struct LookAtCamera : Component {
  void OnFrame() override {
    const Ref<Camera> camera = Camera::Active();
    if (!camera) return SetEnabled(false);
    const Vec3 way = camera->Position() - camera->Focus();
    object->LookAlong({way.x, 0, way.z});
  }
};

// As large on the screen however far the camera is.
struct ScaleAndTranslateObject : Component {
  ScaleAndTranslateObject(const Ref<Camera>& camera, float scaleFactor = 1, float yOffset = 2)
      : camera(camera), scaleFactor(scaleFactor), yOffset(yOffset) {}
  void OnFirstFrame() override { initialSize = camera->size, initialScale = object->LocalScale(); }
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

// Goods that wait before a factory: as many of its things show as are there.
struct ConversionFac_WaitArea : Component {
  explicit ConversionFac_WaitArea(std::vector<Ref<Component>> things) : listOFObj(std::move(things)) {}
  void IncreaseObject(int value = 1) { Set(objCount + value); }
  void DecreaseObject(int value = 1) { Set(objCount - value); }
  void SetValue(IdleCurrency value) { Set(int(std::clamp(value.GetFloat(), 0.0f, 1e6f))); }
  void UpdateObject() {
    for (size_t i = 0; i < listOFObj.size(); ++i) listOFObj[i]->SetShown(int(i) < objCount);
  }
  Observable<int> objCount;
  const std::vector<Ref<Component>> listOFObj;

 private:
  void Set(int count) {
    objCount = std::max(0, count);
    UpdateObject();
  }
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
