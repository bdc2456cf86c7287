#pragma once

#include "engine/Ref.h"

// Hires by advert: the player gets a few, then none for half a day. The owner stores how many there were; the half day
// goes on after a restart.
class AdvertHires {
 public:
  struct Rules {
    // The name of the timer that counts the half day.
    std::string timer;
    int most = 2;
    // The half day begins with this hire.
    int restsAfter = 2;
    // The half day passes only while the game runs.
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
