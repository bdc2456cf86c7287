#pragma once

#include "engine/Event.h"

// What modules tell the rest of the game by: each listener is called by itself, so that a broken one never keeps a
// level-up from the others. A listener ends with its owner: onLevelUp.AddListener(this, &Panel::Refresh).
template <class... Args>
class SafeEvent : public Event<Args...> {
 public:
  template <class Owner, class Listener>
  Subscription AddListener(Owner* owner, Listener listener) {
    return this->Add(owner, std::move(listener));
  }
  void RemoveListener(Subscription subscription) { this->Remove(subscription); }
  void Invoke(const Args&... args) const { this->Raise(args...); }
};
