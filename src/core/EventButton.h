#pragma once

#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/Widget.h"

// A button whose press is a message by name: who acts on it may stand anywhere.
class EventButton : public Button {
 public:
  explicit EventButton(std::string eventKey) : eventKey(std::move(eventKey)) {}
  void OnCreate() override {
    onClick.Add(this, [this] {
      if (!eventKey.empty()) EventManager::Notify(eventKey);
    });
  }
  std::string eventKey;
};

// Calls a function when the message of that name comes.
class MyEventSystemCallback : public Component {
 public:
  MyEventSystemCallback(std::string actionKey, std::function<void()> callback)
      : actionKey(std::move(actionKey)), callback(std::move(callback)) {}
  void OnCreate() override {
    if (!actionKey.empty()) EventManager::RegisterListener(actionKey, this, [this](const auto&) { callback(); });
  }
  // Ready-made functions for the callback.
  static void DestroyIt(const Ref<Object>& thing) { thing->Destroy(); }
  void DestroySelf() { Destroy(); }

 private:
  const std::string actionKey;
  const std::function<void()> callback;
};

// Removes all listeners of messages when the scene that holds this component ends.
class EventManagerContext : public Component {
 public:
  void OnDestroy() override { EventManager::ClearAll(); }
};

// For developers: shows in the log that messages arrive.
class EventTest : public Component {
 public:
  void OnFirstFrame() override {
    EventManager::RegisterListener("test", this, [this](const auto&) { LogInfo("Test {}", Id().index); });
  }
  void Call() { EventManager::Notify("test"); }
};
