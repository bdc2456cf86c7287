#pragma once

#include "economy/FactoryData.h"
#include "economy/UnlockGate.h"
#include "names/MissionUnlockType.h"
#include "plants/LentTruck.h"
#include "save/StoredValue.h"
#include "ui/TownBuilding.h"

// A plant works through loads and is paid for each. At first a lock hangs on it: the plant before it in the chain
// offers it for its price, and once it is open it offers the next one.
class Plant : public TownBuilding {
 public:
  struct Rules {
    // "separation": so are called its texts, its tuning, its price and the trigger points that offer it.
    std::string name;
    StageType stage = StageType::None;
    MissionUnlockType mission{};
    GameCurrencyChangeId payer{};
    StoredFlag isOpen{"", ""};
    // The plant that it offers.
    std::string next{};
  };
  CurrentIncineratorData currentSepa_data;
  UnlockGate gate;
  bool IsUnlocked() const { return rules.isOpen; }
  // From now on it costs nothing.
  void SetLock_To_ForcedUnlock() { isForcedUnlock = true, gate.Set_ForcedUnlock(); }
  // So many pieces of its work are done.
  void UpdateIncomeToCollect(float pieces = 1);

  std::vector<UpgradeLine*> Lines() override;
  void DoOnClickOnThisHouse() override;

 protected:
  // In OnCreate, in PreInit and in Init.
  void SetUpPlant(Rules its, const std::string& site, Look look);
  void SetUpLines(const CurrentIncineratorData::Names& names);
  void OpenOrOffer();
  // The player has just opened it: what depends on that is booked before anything shows it.
  virtual void OnUnlocked() {}
  virtual void OpenPanel() = 0;

 private:
  void Unlock();

  Rules rules;
  float prestigeEarningMultiplier = 1;
  bool isForcedUnlock = false;
};
