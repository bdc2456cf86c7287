#pragma once

#include "engine/Component.h"

// The least that a notification brings along; features derive their own from it.
struct EventListenerArgsDefault {
  virtual ~EventListenerArgsDefault() = default;
};

// Messages by name, for those who can't hold references to each other. A listener ends with its owner.
struct EventManager {
  using Listener = std::function<void(const EventListenerArgsDefault& args)>;

  static Subscription RegisterListener(const std::string& key, const Entity* owner, Listener listener);
  static void RemoveListener(const std::string& key, Subscription listener);
  // All that this owner registered, under any key.
  static void RemoveListener(const Entity* owner);
  static void Notify(const std::string& key, const EventListenerArgsDefault& args = {});
  static void Clear(const std::string& key);
  static void ClearAll();
};

// Removes all listeners of messages when the scene that holds this component ends.
class EventManagerContext : public Component {
 public:
  void OnDestroy() override { EventManager::ClearAll(); }
};
