#include "engine/Event.h"

#include "engine/Component.h"

Subscription EventBase::AddCall(const Entity* owner, Call call) {
  static uint64_t last = 0;
  if (!owner) throw std::invalid_argument("a subscription needs an owner");
  if (!list) list = std::make_shared<List>();
  list->push_back(std::make_shared<Subscriber>(Subscriber{++last, owner->Id(), std::move(call)}));
  return {last};
}

void EventBase::Remove(Subscription subscription) {
  if (!list) return;
  std::erase_if(*list, [&](const auto& subscriber) {
    if (subscriber->number != subscription.number) return false;
    subscriber->number = 0;
    return true;
  });
}

void EventBase::RemoveAll(const Entity* owner) {
  if (!list) return;
  std::erase_if(*list, [&](const auto& subscriber) {
    if (subscriber->owner != owner->Id()) return false;
    subscriber->number = 0;
    return true;
  });
}

void EventBase::Clear() {
  if (!list) return;
  for (const auto& subscriber : *list) subscriber->number = 0;
  list->clear();
}

bool EventBase::IsEmpty() const { return !list || list->empty(); }

void EventBase::RaiseCalls(void* arguments) const {
  // A copy of the list: subscribers may come and go, and the event itself may be destroyed, while it runs.
  const std::shared_ptr<List> kept = list;
  const List subscribers = *kept;
  bool someDead = false;
  for (const auto& subscriber : subscribers) {
    if (subscriber->number == 0) continue;
    Entity* owner = Entity::Find(subscriber->owner);
    if (!owner) {
      someDead = true;
      continue;
    }
    Guard(owner, "an event's subscriber", [&] { subscriber->call(arguments); });
  }
  if (someDead) {
    std::erase_if(*kept, [](const auto& subscriber) { return !Entity::Find(subscriber->owner); });
  }
}
