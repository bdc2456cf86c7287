#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Event.h"
#include "engine/Record.h"
#include "names/MissionUnlockType.h"

struct CurrencyCost {
  Currency currency = Currency::Money;
  IdleCurrency unlockCost;
  FIELDS(currency, unlockCost)
};

// What a locked building costs, as designers set it.
struct FactoryUnlockDetails {
  std::vector<CurrencyCost> unlockCost;
  FIELDS(unlockCost)
};

// A building that has to be opened: first it is locked, then a trigger point offers it for its price or for nothing,
// and one tap opens it for good. What shows the lock watches the state.
class UnlockGate {
 public:
  // States are stored by their numbers, so these never change.
  enum class State { Locked, Unlocked, Manual, Forced };
  struct Rules {
    FactoryUnlockDetails details;
    // The one-time trigger points that offer the building: for its price, and for nothing.
    std::string manualTrigger{}, forcedTrigger{};
    // Where the state is stored.
    std::string scope{}, key{};
    // What missions and other buildings call it.
    MissionUnlockType feature = MissionUnlockType::None;
    // The player should save for this building: its price is told before it's offered.
    bool isGoal = false;
  };

  // Takes the stored state, and listens to the triggers as long as the owner lives.
  void SetUp(const Entity* owner, Rules rules);
  const Rules& GetRules() const { return rules; }

  Observable<State> state;
  bool IsUnlocked() const { return state == State::Unlocked; }
  // Each step only leads forwards: what is free stays free, what is open stays open.
  void Set_ManualUnlock() { Advance(State::Manual); }
  void Set_ForcedUnlock() { Advance(State::Forced); }
  void Set_UnlockSetUp() { Advance(State::Unlocked); }

  // What a tap does: opens an offered building, and takes its price unless it is free. False when money is missing:
  // then nothing is taken.
  bool TryUnlockFactory();
  // The prices that the player can't pay yet.
  std::vector<CurrencyCost> Missing() const;
  // The player has just opened it, perhaps for nothing.
  Event<> onUnlocked;
  bool wasFree = false;

 private:
  void Advance(State next);

  Rules rules;
};
