#include "engine/Component.h"

#include <cxxabi.h>

#include "engine/Log.h"
#include "engine/Stage.h"

std::string ClassName(const std::type_info& type) {
  int status = 0;
  char* plain = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string name = status == 0 ? plain : type.name();
  std::free(plain);
  return name;
}

std::string ClassName(const Entity& entity) { return ClassName(typeid(entity)); }

void LogFailure(const Entity* who, const char* what) {
  const std::string name = who ? ClassName(*who) : "someone";
  try {
    throw;
  } catch (const std::exception& failure) {
    LogError("{}: {} failed: {}", name, what, failure.what());
  } catch (...) {
    LogError("{}: {} failed", name, what);
  }
}

Object* Object::host = nullptr;

Object::Object(std::string name, Object* parent) : name(std::move(name)), parent(parent) {
  if (parent) {
    parent->children.push_back(this);
    isVisible = parent->isVisible;
  }
}

Object::~Object() {
  for (size_t i = components.size(); i-- > 0;) delete components[i];
  for (size_t i = children.size(); i-- > 0;) {
    children[i]->parent = nullptr;
    delete children[i];
  }
}

Object& Object::CreateChild(std::string childName) {
  if (isDestroyed) throw std::logic_error(fmt::format("{} is destroyed and can't get a child {}", name, childName));
  return *new Object(std::move(childName), this);
}

void Object::Adopt(Component* component, uint8_t hooks) {
  component->hooks = hooks;
  components.push_back(component);
  Stage& stage = Stage::Get();
  if (hooks & Component::PauseHook) stage.pausing.push_back(component->Id());
  if (stage.isBuilding) {
    stage.unborn.push_back(component->Id());
  } else {
    stage.Give(component);
  }
}

Ref<Object> Object::FindNamed(std::string_view wanted) const {
  Ref<Object> found;
  Walk([&](const Object& object) {
    if (object.name == wanted) found = Ref<Object>(object.Id());
    return bool(found);
  });
  return found;
}

// Hooks may show, hide, add and destroy, so both lists are walked by index and checked again.
void Object::RefreshVisible() {
  const bool visible = isShown && (!parent || parent->isVisible) && !isDestroyed;
  if (visible == isVisible) return;
  isVisible = visible;
  Stage& stage = Stage::Get();
  for (size_t i = 0; i < components.size(); ++i) stage.Refresh(components[i]);
  for (size_t i = 0; i < children.size(); ++i) children[i]->RefreshVisible();
}

void Object::SetShown(bool shown) {
  isShown = shown;
  RefreshVisible();
}

void Object::Destroy() {
  if (isDestroyed) return;
  // Two passes, so that everything in the tree can still be reached while its hooks run.
  Walk([](const Object& object) {
    for (size_t i = 0; i < object.components.size(); ++i) Stage::Get().Disable(object.components[i]);
    return false;
  });
  Walk([](const Object& object) {
    const_cast<Object&>(object).isDestroyed = true;
    for (size_t i = 0; i < object.components.size(); ++i) {
      Component* component = object.components[i];
      if (component->wasCreated) Guard(component, "OnDestroy", [&] { component->OnDestroy(); });
    }
    return false;
  });
  Walk([](const Object& object) {
    for (Component* component : object.components) {
      component->StopRoutines();
      component->LeaveTable();
    }
    const_cast<Object&>(object).LeaveTable();
    return false;
  });
  Detach();
  Stage::Get().deadObjects.push_back(this);
}

void Object::DestroyChildren() {
  while (!children.empty()) children.back()->Destroy();
}

void Object::Detach() {
  if (!parent) return;
  std::erase(parent->children, this);
  parent = nullptr;
}

void Object::SetParent(Object& next, Keep keep) {
  for (Object* above = &next; above; above = above->parent) {
    if (above == this) throw std::logic_error(fmt::format("{} can't be put beneath itself", name));
  }
  const Pose before = World();
  Detach();
  parent = &next;
  next.children.push_back(this);
  MarkStale(Stale::All);
  if (keep == Keep::WorldPose) {
    const Pose local = next.World().Inverse() * before;
    position = local.Position();
    turn = local.Turn();
    scale = local.Scale();
  }
  RefreshVisible();
}

int Object::Index() const {
  if (!parent) return 0;
  return int(std::find(parent->children.begin(), parent->children.end(), this) - parent->children.begin());
}

void Object::SetIndex(int index) {
  if (!parent) return;
  std::vector<Object*>& siblings = parent->children;
  std::erase(siblings, this);
  siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
}

void Object::MarkStale(Stale what) {
  stale = what;
  for (Object* child : children) child->PoseChanged(what);
}

void Object::FindWorld() const {
  if (stale == Stale::Place) {
    world.origin = parent ? parent->World().Point(position) : position;
  } else {
    const Pose local = Pose::From(position, turn, scale);
    world = parent ? parent->World() * local : local;
  }
  ++poseVersion;
  stale = Stale::Nothing;
}

// Whether a pose neither turns nor scales: most things stand directly in the scene, or beneath something that is only
// moved.
static bool IsOnlyMoved(const Pose& pose) {
  static constexpr Pose atHome;
  return std::memcmp(&pose, &atHome, offsetof(Pose, origin)) == 0;
}

void Object::SetPosition(Vec3 wanted) {
  if (!parent) return SetLocalPosition(wanted);
  const Pose& above = parent->World();
  SetLocalPosition(IsOnlyMoved(above) ? wanted - above.origin : above.Inverse().Point(wanted));
}

void Object::LookAlong(Vec3 direction) {
  if (direction.x == 0 && direction.z == 0) return;
  const float wanted = std::atan2(direction.x, direction.z) * 180 / float(M_PI);
  const float above = !parent || IsOnlyMoved(parent->World()) ? 0 : parent->World().Turn().y;
  SetLocalTurn({turn.x, wanted - above, turn.z});
}

static Object* HostOfNew(Object* host) {
  if (!host) throw std::logic_error("components are made by Create or Add only");
  return host;
}

Component::Component() : object(HostOfNew(Object::host)) {}

RoutineHandle Component::Start(Routine routine) {
  hasRoutines = true;
  return Routines::Start(this, std::move(routine));
}

void Component::StopRoutines() {
  if (hasRoutines) Routines::StopAllOf(this);
}

Tween Component::After(Clock clock, float seconds, std::function<void()> call) {
  return Tweens::After(this, clock, seconds, std::move(call));
}

Tween Component::Every(Clock clock, float first, float period, std::function<void()> call) {
  return Tweens::Every(this, clock, first, period, std::move(call));
}

void Component::SetEnabled(bool enabled) {
  isEnabled = enabled;
  Stage::Get().Refresh(this);
}

void Component::Remove() {
  if (!Entity::Find(Id())) return;
  Stage& stage = Stage::Get();
  stage.Disable(this);
  if (wasCreated) Guard(this, "OnDestroy", [&] { OnDestroy(); });
  StopRoutines();
  LeaveTable();
  std::erase(object->components, this);
  stage.deadComponents.push_back(this);
}
