#include "engine/Stage.h"

Stage& Stage::Get() {
  static Stage stage;
  return stage;
}

static Component* Living(EntityId id) { return static_cast<Component*>(Entity::Find(id)); }

void Stage::Steps::Join(Component* component) {
  if (component->*place >= 0) return;
  component->*place = int(components.size());
  components.push_back(component);
}

void Stage::Steps::Leave(Component* component) {
  if (component->*place < 0) return;
  components[component->*place] = nullptr;
  component->*place = -1;
  hasHoles = true;
}

void Stage::Steps::CloseHoles() {
  if (!hasHoles) return;
  std::erase(components, nullptr);
  for (size_t i = 0; i < components.size(); ++i) components[i]->*place = int(i);
  hasHoles = false;
}

// Runs the creation hook and, if the component is shown, the rest that follows from it.
void Stage::Give(Component* component) {
  const EntityId id = component->Id();
  Guard(component, "OnCreate", [&] { component->OnCreate(); });
  if (!Living(id)) return;
  component->wasCreated = true;
  Refresh(component);
}

void Stage::Refresh(Component* component) {
  const bool active = component->wasCreated && component->isEnabled && component->object->IsVisible();
  if (active == component->isActive) {
    if (!component->object->IsVisible()) component->StopRoutines();
  } else if (active) {
    Enable(component);
  } else {
    Disable(component);
    if (!component->object->IsVisible()) component->StopRoutines();
  }
}

void Stage::Enable(Component* component) {
  component->isActive = true;
  if (!component->hadFirstFrame ||
      component->hooks & (Component::FrameHook | Component::LateFrameHook | Component::SeenHook)) {
    arriving.push_back(component->Id());
  }
  Guard(component, "OnEnable", [&] { component->OnEnable(); });
}

void Stage::Disable(Component* component) {
  if (!component->isActive) return;
  component->isActive = false;
  frame.Leave(component);
  late.Leave(component);
  seen.Leave(component);
  Guard(component, "OnDisable", [&] { component->OnDisable(); });
}

void Stage::FirstFrames() {
  // Components that arrive meanwhile have their first frame in the next one.
  for (EntityId id : std::exchange(arriving, {})) {
    Component* component = Living(id);
    if (!component || !component->isActive) continue;
    joining.push_back(id);
    if (component->hadFirstFrame) continue;
    component->hadFirstFrame = true;
    Guard(component, "OnFirstFrame", [&] { component->OnFirstFrame(); });
  }
}

void Stage::Frames() {
  for (size_t i = 0, count = frame.components.size(); i < count; ++i) {
    Component* component = frame.components[i];
    if (component) Guard(component, "OnFrame", [&] { component->OnFrame(); });
  }
}

void Stage::LateFrames() {
  for (size_t i = 0, count = late.components.size(); i < count; ++i) {
    Component* component = late.components[i];
    if (component) Guard(component, "OnLateFrame", [&] { component->OnLateFrame(); });
  }
  for (Steps* steps : {&frame, &late, &seen}) steps->CloseHoles();
  for (EntityId id : joining) {
    Component* component = Living(id);
    if (!component || !component->isActive) continue;
    if (component->hooks & Component::FrameHook) frame.Join(component);
    if (component->hooks & Component::LateFrameHook) late.Join(component);
    if (component->hooks & Component::SeenHook) seen.Join(component);
  }
  joining.clear();
}

void Stage::Seen() {
  if (std::exchange(lastSeen, Time::FrameNumber()) == Time::FrameNumber()) return;
  for (size_t i = 0, count = seen.components.size(); i < count; ++i) {
    Component* component = seen.components[i];
    if (component) Guard(component, "OnSeen", [&] { component->OnSeen(); });
  }
}

void Stage::FinishBuilding() {
  isBuilding = false;
  for (EntityId id : std::exchange(unborn, {})) {
    if (Component* component = Living(id)) Give(component);
  }
}

void Stage::FreeDead() {
  // Destructors may destroy more.
  while (!deadObjects.empty() || !deadComponents.empty()) {
    for (Component* component : std::exchange(deadComponents, {})) delete component;
    for (Object* object : std::exchange(deadObjects, {})) delete object;
  }
}

void Stage::Pause(bool paused) {
  std::erase_if(pausing, [](EntityId id) { return !Living(id); });
  for (EntityId id : std::vector(pausing)) {
    Component* component = Living(id);
    if (component && component->wasCreated) Guard(component, "OnPause", [&] { component->OnPause(paused); });
  }
}
