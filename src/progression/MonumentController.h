#pragma once

#include "core/Singleton.h"
#include "economy/PersistentTimerHandler.h"
#include "names/MonumentType.h"
#include "ui/TownBuilding.h"

// What designers set for a monument: content/tuning/monuments.json.
struct MonumentDetails {
  MonumentType monumentType = MonumentType::None;
  // The monument's ground in content/towns, which also says from which chapter on it is there; and its model.
  std::string site, model;
  // In moonstones.
  int price = 0;
  // Cash that visitors leave each time, and the minutes of play until then; the same for their guide, who brings gems.
  IdleCurrency touristCash;
  float touristTime = 0;
  int guideGems = 0;
  float guideTime = 0;
  void Check() const {
    if (price < 1) throw WrongValue("a monument must cost a moonstone");
    if (touristTime <= 0 || guideTime <= 0) throw WrongValue("visitors and their guide must take some time");
  }
  FIELDS(monumentType, site, model, price, touristCash, touristTime, guideGems, guideTime)
};

// A monument, which moonstones open. What its visitors leave waits there to be collected.
class Monument : public TownBuilding {
 public:
  explicit Monument(const MonumentDetails& details) : details(details) {}
  void OnCreate() override;
  void OnDestroy() override;

  enum Earning { Tourist, Guide };
  // Runs until the earning is ready; null while that waits to be collected.
  PersistentTimers::Timer Timer(Earning earning) const;
  float Minutes(Earning earning) const { return earning == Tourist ? details.touristTime : details.guideTime; }
  bool IsReady(Earning earning) const;
  void Collect(Earning earning);
  std::string Name() const;
  std::vector<std::string> Facts() const;

  std::vector<UpgradeLine*> Lines() override { return {}; }
  int GetCurrentLevel() override { return gate.IsUnlocked(); }
  int GetMaxUpgradeLevel() override { return 1; }
  void RegistarUpgradeListner(const Entity*, std::function<void(int)>) override {}
  void DoOnClickOnThisHouse() override;
  void RefreshSigns() override;
  const MonumentDetails details;

 private:
  void OnUnlocked();
  void InviteSightseers();
  void StartTimer(Earning earning);
  std::string TimerKey(Earning earning) const;

  UnlockGate gate;
  std::optional<WorldSign> alert;
};

// Brings the monuments of all chapters so far into town, once the player knows moonstones.
class MonumentController : public SingletonBaseController<MonumentController>, public IDataInitialize {
 public:
  void PreInit() override;
  void Init() override;
  // Puts up the monuments. The guide does so when he shows the first one.
  void FirstLookWhenStartFTUE();
  std::vector<Ref<Monument>> monuments;

  bool IsMonumentUnlocked(MonumentType type) const;
  void AddMonumentForSave(MonumentType type);

 private:
  struct MonumentSaveData {
    MonumentType monumentType = MonumentType::None;
    bool isMonumentUnlocked = false;
    FIELDS(monumentType, isMonumentUnlocked)
  };
  struct MonumentDataToSave {
    std::vector<MonumentSaveData> monumentSaveData;
    FIELDS(monumentSaveData)
  };
  MonumentDataToSave dataToSave;
};
