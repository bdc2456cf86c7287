#pragma once

#include "core/EventManager.h"
#include "core/GameInitializeCallback.h"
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

// For developers: shows in the log that messages arrive.
class EventTest : public Component {
 public:
  void OnFirstFrame() override {
    EventManager::RegisterListener("test", this, [this](const auto&) { LogInfo("Test {}", Id().index); });
  }
  void Call() { EventManager::Notify("test"); }
};

// A GameInitializeCallback for the readiness of one module, which may come more than once: each action runs at the
// first time only.
class ModuleInitializeCallback : public GameInitializeCallback {
 public:
  void TriggerEvent() {
    GameInitializeCallback::TriggerEvent();
    gameInitListenerList.Clear();
  }
};
