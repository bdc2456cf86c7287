/*
 * Gives each message name an event of its own, made when its first listener registers. Notify
 * raises that event with the arguments and does nothing for a name that nobody registered.
 * Removing and clearing take listeners out of the events but leave the names in the map.
 */
#include "core/EventManager.h"

#include "engine/Component.h"
#include "engine/Log.h"
#include "engine/PerGame.h"

static PerGame<std::map<std::string, Event<EventListenerArgsDefault>>> registeredEvents;

Subscription EventManager::RegisterListener(const std::string& key, const Entity* owner, Listener listener) {
  LogInfo("EventManager::: RegisterListener : {}", key);
  // Only here may a missing key be created; the other functions use find, so asking for an unknown
  // name adds no entry.
  return (*registeredEvents)[key].Add(owner, std::move(listener));
}

void EventManager::RemoveListener(const std::string& key, Subscription listener) {
  LogInfo("EventManager::: RemoveListener : {}", key);
  const auto found = registeredEvents->find(key);
  if (found != registeredEvents->end()) found->second.Remove(listener);
}

void EventManager::RemoveListener(const Entity* owner) {
  LogInfo("EventManager::: RemoveListener : {}", ClassName(*owner));
  // The map isn't sorted by owner, so each event has to be asked.
  for (auto& [key, event] : *registeredEvents) event.RemoveAll(owner);
}

void EventManager::Notify(const std::string& key, const EventListenerArgsDefault& args) {
  LogInfo("EventManager::: Notify : {}", key);
  const auto found = registeredEvents->find(key);
  if (found != registeredEvents->end()) found->second.Raise(args);
}

void EventManager::Clear(const std::string& key) {
  const auto found = registeredEvents->find(key);
  if (found != registeredEvents->end()) found->second.Clear();
}

void EventManager::ClearAll() {
  LogInfo("EventManager::: ClearAll");
  for (auto& [key, event] : *registeredEvents) event.Clear();
}
