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
  // Shown for the first time, or again: they join the steps after the frame hooks of the frame that finds them here.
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
  // Whoever draws the town asks for it first; once a frame is enough.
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

// Before the screen is laid out: changes without an end are only for the eye, and wait for it.
void StepEndlessTweens();
