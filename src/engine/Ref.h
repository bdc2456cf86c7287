#pragma once

class Entity;

// The number under which the table of live things knows one: its place and how often that place was used before.
struct EntityId {
  uint32_t index = 0;
  uint32_t generation = 0;
  bool operator==(const EntityId&) const = default;
};

// Whatever a reference can point to: objects, components, scenes. It leaves the table when it is destroyed, which may
// be earlier than its memory goes.
class Entity {
 public:
  Entity();
  virtual ~Entity();
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;

  EntityId Id() const { return id; }
  static Entity* Find(EntityId id) {
    const Slot& slot = table[id.index];
    return slot.generation == id.generation ? slot.entity : nullptr;
  }

 protected:
  void LeaveTable();

 private:
  struct Slot {
    Entity* entity = nullptr;
    uint32_t generation = 0;
  };
  // Place 0 stays empty, so that an empty id finds nothing. A plain pointer: every use of a reference reads it.
  static Slot* table;
  friend struct EntityTable;

  EntityId id;
};

[[noreturn]] void ThrowEmptyReference(const std::type_info& type);

template <class From, class To>
concept PointsToA = std::is_convertible_v<From*, To*>;

// A reference that knows when what it points to is gone. Using an empty one throws, which the frame loop logs; the game
// goes on. T may also be an interface that a component implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (!target) return;
    if constexpr (std::is_base_of_v<Entity, T>) {
      id = target->Id();
    } else {
      id = dynamic_cast<Entity*>(target)->Id();
    }
  }
  template <PointsToA<T> U>
  Ref(const Ref<U>& other) : id(other.Id()) {}
  // Only for those who know what the id stands for.
  explicit Ref(EntityId id) : id(id) {}

  // The target, or null when there is none (any more). For one use at once: never keep the pointer.
  T* Get() const {
    Entity* entity = Entity::Find(id);
    if constexpr (std::is_base_of_v<Entity, T>) {
      return static_cast<T*>(entity);
    } else {
      return dynamic_cast<T*>(entity);
    }
  }
  T* operator->() const {
    T* target = Get();
    if (!target) ThrowEmptyReference(typeid(T));
    return target;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Entity::Find(id) != nullptr; }
  EntityId Id() const { return id; }

  template <class U>
  bool operator==(const Ref<U>& other) const {
    return Entity::Find(id) == Entity::Find(other.Id());
  }
  bool operator==(std::nullptr_t) const { return !*this; }

 private:
  EntityId id;
};

template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const { return size_t(ref.Id().index) << 32 | ref.Id().generation; }
};
