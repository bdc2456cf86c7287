#pragma once

#include "engine/Engine.h"

// What single things of a scene do all the time: bob, turn, grow.

// Bobs up and down around the height at which it was first seen.
struct FloatingObject : Component {
  explicit FloatingObject(float floatRange = 1, float floatSpeed = 1)
      : floatRange(floatRange), floatSpeed(floatSpeed) {}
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

// Draws the eye: it grows over and over while it is shown, each time from its own size.
struct PumpAnimation : Component {
  explicit PumpAnimation(float scaleX = 1.1f, float speed = 1) : scaleX(scaleX), speed(speed) {}
  void OnCreate() override { defaultScale = object->LocalScale(); }
  void OnFrame() override {
    const float time = float(std::fmod(Time::Now(Clock::Game) * speed, 2));
    object->SetLocalScale(defaultScale * Lerp(1.0f, scaleX, Part(time)));
  }
  void OnDisable() override { object->SetLocalScale(defaultScale); }

 protected:
  // How far it has grown; the time runs from 0 to 2.
  virtual float Part(float time) const { return std::fmod(time, 1.0f); }

 private:
  const float scaleX, speed;
  Vec3 defaultScale;
};
// Shrinks again as slowly as it grew.
struct PumpScaleAnimationLoop : PumpAnimation {
  using PumpAnimation::PumpAnimation;
  float Part(float time) const override { return 1 - std::abs(1 - time); }
};
