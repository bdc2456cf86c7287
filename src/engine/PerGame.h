#pragma once

// Grows with each game that is started in this process, and when it ends.
uint32_t GameNumber();

// A value that outlives scenes but not the game: each running game has its own, which begins afresh. It is used like a
// plain global: PerGame<bool> isReady; if (isReady) …; isReady = true; or log->Add(…) for a record.
template <class T>
class PerGame {
 public:
  T& Get() {
    const uint32_t now = GameNumber();
    if (!value || game != now) {
      value.emplace();
      game = now;
    }
    return *value;
  }
  operator T&() { return Get(); }
  operator const T&() const { return const_cast<PerGame*>(this)->Get(); }
  T* operator->() { return &Get(); }
  T& operator*() { return Get(); }
  template <class U>
  PerGame& operator=(U&& next) {
    Get() = std::forward<U>(next);
    return *this;
  }

 private:
  std::optional<T> value;
  uint32_t game = 0;
};
