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
  // How many seconds the calendar was turned forward since then; below 0 when it was turned back, and 0 when nobody
  // knows.
  double TurnedSince() const;
  // By how many seconds the calendar was turned since this moment, so that stored dates can be moved along with it.
  // Sets the moment anew.
  double FollowCalendar() const;

 private:
  // The seconds since then by the computer's own clock; nothing if the computer was restarted meanwhile.
  std::optional<double> Ran() const;
  const StringPropertyWithScop ticks, running, boot;
};
