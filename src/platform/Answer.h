#pragma once

#include "engine/Routine.h"

// Why an outside service didn't do what it was asked.
struct ServiceFailure : std::runtime_error {
  enum class Kind { Offline, Refused, Cancelled, AlreadyLinked, TooManyLinks };
  ServiceFailure(Kind kind, const std::string& text) : std::runtime_error(text), kind(kind) {}
  Kind kind;
};

// What an outside service will say, in a later frame:
// const Answer<Items> items = CloudStore::Load({"game_data"});
// co_await items.Arrival();
// Use(items.Get());
template <class T = std::monostate>
class Answer {
 public:
  bool HasCome() const { return state->value || state->failure; }
  // Throws if the service has failed.
  const T& Get() const {
    if (state->failure) throw *state->failure;
    return state->value.value();
  }
  // For a routine that keeps the answer while it waits.
  Wait Arrival() const {
    const auto hasCome = [](void* state) {
      return static_cast<State*>(state)->value || static_cast<State*>(state)->failure;
    };
    return {Wait::Kind::Condition, 0, hasCome, state.get()};
  }

  // For the service.
  void Give(T value = {}) const { state->value = std::move(value); }
  void Fail(const ServiceFailure& failure) const { state->failure = failure; }
  // Nobody waits for it any more.
  bool IsAbandoned() const { return state.use_count() == 1; }

 private:
  struct State {
    std::optional<T> value;
    std::optional<ServiceFailure> failure;
  };
  std::shared_ptr<State> state = std::make_shared<State>();
};
