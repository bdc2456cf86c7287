#include "engine/Ref.h"

#include "engine/Component.h"

// The table grows by moving, so nobody keeps a pointer into it.
struct EntityTable {
  std::vector<Entity::Slot> slots{Entity::Slot{}};
  std::vector<uint32_t> free;

  static EntityTable& Get() {
    // Never destroyed: entities of static storage may outlive any static object of ours.
    static EntityTable* table = new EntityTable;
    return *table;
  }

  EntityId Enter(Entity* entity) {
    uint32_t index;
    if (free.empty()) {
      index = uint32_t(slots.size());
      slots.emplace_back();
      Entity::table = slots.data();
    } else {
      index = free.back();
      free.pop_back();
    }
    Entity::Slot& slot = slots[index];
    slot.entity = entity;
    return {index, ++slot.generation};
  }

  void Leave(EntityId id) {
    Entity::Slot& slot = slots[id.index];
    if (slot.generation != id.generation || !slot.entity) return;
    slot.entity = nullptr;
    free.push_back(id.index);
  }
};

Entity::Slot* Entity::table = EntityTable::Get().slots.data();

Entity::Entity() : id(EntityTable::Get().Enter(this)) {}
Entity::~Entity() { LeaveTable(); }
void Entity::LeaveTable() { EntityTable::Get().Leave(id); }

void ThrowEmptyReference(const std::type_info& type) {
  throw std::runtime_error(fmt::format("a reference to {} is empty", ClassName(type)));
}
