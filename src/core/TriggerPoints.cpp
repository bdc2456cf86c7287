#include "core/OneTimeTriggerPointsManager.h"
#include "core/TriggerPointsManager.h"
#include "engine/Component.h"
#include "engine/Log.h"
#include "engine/PerGame.h"
#include "save/ScopeExtensions.h"

static PerGame<Event<std::string>> listeners;

Subscription TriggerPointsManager::AddListener(const Entity* owner, std::function<void(const std::string&)> listener) {
  return listeners->Add(owner, std::move(listener));
}
void TriggerPointsManager::RemoveListener(Subscription listener) { listeners->Remove(listener); }
void TriggerPointsManager::Reset() { listeners->Clear(); }
void TriggerPointsManager::FireTrigger(const std::string& id) {
  if (!id.empty()) listeners->Raise(id);
}

struct OneTimeTriggers {
  std::vector<std::string> executedTriggersList;
  std::map<std::string, std::shared_ptr<Event<std::string>>> listeners;
  FIELDS(executedTriggersList)
};
static PerGame<OneTimeTriggers> once;

using OneTime = OneTimeTriggerPointsManager;

static void WriteData() { GlobalExtension::SetGlobalObject("trigger_data", *once); }

void OneTime::FireTrigger(const std::string& id) {
  if (id.empty()) return;
  if (Contains(id)) {
    LogInfo("Trigger will executed only onetime id : {}", id);
    return;
  }
  // The id counts as fired before its listeners hear of it, as they may ask Contains().
  once->executedTriggersList.push_back(id);
  // The listeners stay in the map while they are called, so that one that is removed meanwhile isn't called any more.
  const auto waiting = once->listeners.find(id);
  if (waiting != once->listeners.end()) std::shared_ptr(waiting->second)->Raise(id);
  once->listeners.erase(id);
  LogInfo("OneTimeTriggerPointsManager -> FireTrigger : {}", id);
  WriteData();
}

Subscription OneTime::AddListener(const std::string& id, const Entity* owner, Listener listener) {
  auto& event = once->listeners[id];
  if (!event) event = std::make_shared<Event<std::string>>();
  return event->Add(owner, std::move(listener));
}

void OneTime::RemoveListener(const std::string& id, Subscription listener) {
  const auto found = once->listeners.find(id);
  if (found != once->listeners.end()) found->second->Remove(listener);
}

bool OneTime::Contains(const std::string& id) {
  const std::vector<std::string>& fired = once->executedTriggersList;
  return std::find(fired.begin(), fired.end(), id) != fired.end();
}

void OneTime::AddTriggeredKey(const std::string& id) { AddTriggeredKeys({id}); }

void OneTime::AddTriggeredKeys(const std::vector<std::string>& ids) {
  const size_t before = once->executedTriggersList.size();
  for (const std::string& id : ids) {
    if (!Contains(id)) once->executedTriggersList.push_back(id);
  }
  if (once->executedTriggersList.size() != before) WriteData();
}

void OneTime::RemoveTriggeredKey(const std::string& id) {
  std::erase(once->executedTriggersList, id);
  WriteData();
}

void OneTime::Reset() {
  once = OneTimeTriggers();
  WriteData();
}

bool OneTime::Extensions::IsTriggerExecuted(const std::vector<std::string>& ids) {
  return std::all_of(ids.begin(), ids.end(), Contains);
}

void OneTime::Extensions::AddIfNotContains(const std::string& id) {
  if (!Contains(id)) AddTriggeredKey(id);
}

void OneTime::Extensions::RemoveIfContains(const std::string& id) {
  if (Contains(id)) RemoveTriggeredKey(id);
}

void OneTime::Extensions::UpdateKey(const std::string& id, bool state) {
  state ? AddIfNotContains(id) : RemoveIfContains(id);
}

OneTime::MultiTriggerListener::MultiTriggerListener(const Entity* owner, std::vector<std::string> ids,
                                                    std::function<void()> callback)
    : owner(owner->Id()), ids(std::move(ids)), callback(std::move(callback)) {}

void OneTime::MultiTriggerListener::StartListen() {
  if (Extensions::IsTriggerExecuted(ids)) {
    if (callback) callback();
    return;
  }
  for (const std::string& id : ids) {
    subscriptions.emplace_back(id,
                               AddListener(id, Entity::Find(owner), [this](const std::string&) { TriggerExecuted(); }));
  }
}

void OneTime::MultiTriggerListener::StopListen() {
  for (const auto& [id, subscription] : subscriptions) RemoveListener(id, subscription);
  subscriptions.clear();
}

void OneTime::MultiTriggerListener::TriggerExecuted() {
  if (!Extensions::IsTriggerExecuted(ids)) return;
  StopListen();
  if (callback) callback();
}
