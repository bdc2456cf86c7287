#pragma once

#include "economy/GlobalTimerHandler.h"
#include "save/StoredValue.h"
#include "traffic/Fleet.h"

// One truck more for half an hour of play, for an advert.
class LentTruck {
 public:
  // Where the seconds are stored that are left to it.
  LentTruck(const char* scope, const char* key) : saved(scope, key) {}
  bool IsThere() const { return timer.remainTime > 0; }
  // Goes on with the time that was left before a restart. The truck itself comes with the others.
  void Restore(const Ref<Fleet>& fleet);
  // Does nothing while one is there already.
  void Lend(const Ref<Fleet>& fleet);
  void Save() const { saved = std::max(0, int(timer.remainTime)); }

  TimerInfo timer;

 private:
  void Start(const Ref<Fleet>& fleet, float seconds);
  StoredValue<int> saved;
};
