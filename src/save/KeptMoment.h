#pragma once

#include "save/StoredValue.h"

// A moment that outlasts the end of the game: one can ask how long it is ago. Where the computer's own clock can tell,
// a turned calendar changes nothing.
class KeptMoment {
 public:
  constexpr KeptMoment(const char* scope, const char* dateKey, const char* runningKey, const char* bootKey)
      : ticks(scope, dateKey), running(scope, runningKey), boot(scope, bootKey) {}
  void SetNow() const;
  // 0 as long as it was never set, and never below.
  double SecondsSince() const;
  // As the calendar had it, in seconds since 1970; 0 as long as it was never set.
  double Date() const;
  // How far the calendar was turned on since then, in seconds; below 0 when it was turned back, and 0 where nobody
  // knows.
  double TurnedSince() const;
  // For dates that were compared with the calendar at this moment, and are again now: how far they move with it.
  double FollowCalendar() const;

 private:
  // By the computer's own clock, if it has run since.
  std::optional<double> Ran() const;
  const StringPropertyWithScop ticks, running, boot;
};
