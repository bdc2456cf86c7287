#pragma once

#include "engine/Component.h"

// What the frame loop steps: the lists behind the hooks of all components.
struct Stage {
  // In order of joining. A component that leaves leaves a hole, closed after the frame.
  struct Steps {
    std::vector<Component*> components;
    int Component::*place;
    bool hasHoles = false;

    explicit Steps(int Component::*place) : place(place) {}
    void Join(Component* component);
    void Leave(Component* component);
    void CloseHoles();
  };
  Steps frame{&Component::frameIndex};
  Steps late{&Component::lateIndex};
  Steps seen{&Component::seenIndex};
  // Components that were just shown. The next frame calls their OnFirstFrame, if they haven't had it, and adds them to
  // the steps at its end.
  std::vector<EntityId> arriving;
  // Everything with OnPause, in order of making.
  std::vector<EntityId> pausing;

  // While a scene is being built, creation hooks wait here.
  bool isBuilding = false;
  std::vector<EntityId> unborn;

  // Destroyed: their memory goes at the end of the frame.
  std::vector<Object*> deadObjects;
  std::vector<Component*> deadComponents;

  static Stage& Get();

  void FirstFrames();
  void Frames();
  void LateFrames();
  // Calls OnSeen, at most once a frame. Whoever draws the town does this first.
  void Seen();
  void FinishBuilding();
  void FreeDead();
  void Pause(bool paused);

  void Enable(Component* component);
  void Disable(Component* component);
  void Refresh(Component* component);
  void Give(Component* component);

 private:
  uint64_t lastSeen = 0;
  // Those that had their first frame in this one.
  std::vector<EntityId> joining;
};

// Steps the changes that go on for ever, just before the screen is laid out: they are only there to be seen.
void StepEndlessTweens();
