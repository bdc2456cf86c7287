#pragma once

#include "engine/Engine.h"

// A component that the scene makes when it is first asked for, so that nobody has to place it:
// class MyTimers : public Service<MyTimers>; MyTimers::Instance()->…
template <class T, class Base = Component>
class Service : public Base {
 public:
  static Ref<T> Instance() {
    static Ref<T> instance;
    // The old scene's one doesn't count while the next scene is being built.
    Object& scene = Engine::Get().Scene();
    if (!instance || instance->object->Parent() != &scene) instance = scene.Create<T>();
    return instance;
  }

 protected:
  using Base::Base;
};
