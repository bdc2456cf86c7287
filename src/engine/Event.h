#pragma once

#include "engine/Ref.h"

// One subscription, for those who end it before its owner does.
struct Subscription {
  uint64_t number = 0;
};

// The list behind all events. Subscribers are called in order of subscribing, each guarded by itself: one that fails is
// logged and the rest still run. A subscription ends silently with its owner.
class EventBase {
 public:
  EventBase() = default;
  EventBase(const EventBase&) = delete;
  EventBase& operator=(const EventBase&) = delete;

  void Remove(Subscription subscription);
  void RemoveAll(const Entity* owner);
  void Clear();
  bool IsEmpty() const;

 protected:
  using Call = std::function<void(void* arguments)>;
  Subscription AddCall(const Entity* owner, Call call);
  // Those who subscribe meanwhile aren't called, those who leave meanwhile neither.
  void RaiseCalls(void* arguments) const;

 private:
  struct Subscriber {
    uint64_t number;
    EntityId owner;
    Call call;
  };
  using List = std::vector<std::shared_ptr<Subscriber>>;
  // Shared with a RaiseCalls that is running, as one of its calls may destroy the event.
  std::shared_ptr<List> list;
};

template <class F, class... Args>
concept Listener = std::is_invocable_v<F, Args...> || std::is_invocable_v<F>;

template <class... Args>
class Event : public EventBase {
 public:
  // onFull.Add(this, &Truck::Leave). The method may take no argument although the event has some.
  template <class T, class Owner, class... Params>
  Subscription Add(Owner* owner, void (T::*method)(Params...)) {
    return Add(owner, [owner, method](Args... args) {
      if constexpr (sizeof...(Params) == 0) {
        (owner->*method)();
      } else {
        (owner->*method)(args...);
      }
    });
  }
  // onFull.Add(this, [this](int tons) { … }), or a lambda without parameters.
  template <Listener<Args...> F>
  Subscription Add(const Entity* owner, F call) {
    return AddCall(owner, [call = std::move(call)](void* arguments) mutable {
      if constexpr (std::is_invocable_v<F, Args...>) {
        std::apply(call, *static_cast<std::tuple<const Args&...>*>(arguments));
      } else {
        call();
      }
    });
  }
  void Raise(const Args&... args) const {
    if (IsEmpty()) return;
    std::tuple<const Args&...> arguments(args...);
    RaiseCalls(&arguments);
  }
};

// A value that tells its subscribers: at once what it is, then each change.
template <class T>
class Observable {
 public:
  Observable() = default;
  explicit Observable(T value) : value(std::move(value)) {}

  const T& Get() const { return value; }
  operator const T&() const { return value; }
  void Set(T next) {
    if (next == value) return;
    value = std::move(next);
    onChanged.Raise(value);
  }
  Observable& operator=(T next) {
    Set(std::move(next));
    return *this;
  }
  template <class F>
  Subscription Subscribe(const Entity* owner, F call) {
    call(value);
    return onChanged.Add(owner, std::move(call));
  }

  Event<T> onChanged;

 private:
  T value{};
};
