#pragma once

#include "engine/Ref.h"

// Whom adverts hire: a few, then nobody else for half a day. Its owner stores the number; the rest goes on after a
// restart.
class AdvertHires {
 public:
  struct Rules {
    // The name of the rest among the timers.
    std::string timer;
    int most = 2;
    // The half day begins with this one.
    int restsAfter = 2;
    // It passes only while the game runs.
    bool restsInGameTime = false;
  };
  void SetUp(const Entity* owner, Rules rules);
  bool CanHire() const { return hired < rules.most; }
  void Hire();
  bool IsResting() const { return hired >= rules.restsAfter; }

  int hired = 0;

 private:
  void WaitForRest();

  Rules rules;
  const Entity* owner = nullptr;
};
