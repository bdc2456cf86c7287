#pragma once

#include "economy/AdvertHires.h"
#include "economy/Prices.h"
#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "names/MunicipalityType.h"

class MissionEventHandler;

// What designers set for one kind of worker.
struct WorkerTuning {
  int maxHire = 0;
  BaseUpgradeCost hire_UpgradeCost;
  // Aircraft have a price for each one instead.
  DronePurchaseData purchaseData;
  // So many can be hired by advert; then there are no such adverts for half a day.
  int maxHireUsingRV = 0;
  BaseCapacity baseSpeed;
  BaseUpgradeCost speed_UpgradeCost;
  int maxLvl_Speed = 0;
  BaseEarning baseEarning;
  BaseUpgradeCost earning_UpgradeCost;
  int maxLvl_Earning = 0;
  void Check() const {
    CheckPrices(purchaseData);
    if (purchaseData.dronePurchaseAmountLists.empty()) hire_UpgradeCost.Check();
  }
  FIELDS(maxHire, Optional(hire_UpgradeCost), Optional(purchaseData), maxHireUsingRV, baseSpeed, speed_UpgradeCost,
         maxLvl_Speed, baseEarning, earning_UpgradeCost, maxLvl_Earning)
};

struct MunicipalityBaseData {
  WorkerTuning cleaner, drone, helicopter;
  // Seconds that a heap of litter takes.
  float baseCleaningTimer = 0;
  FIELDS(cleaner, drone, helicopter, baseCleaningTimer)
};

// How long a clean patch of ground stays clean, in seconds. Nothing counts it down: litter comes back when there is no
// other left to fetch.
struct TrashPatchBaseData {
  struct TimeForPrestige {
    float prestige_1 = 1500, prestige_2 = 2000, prestige_3 = 2500, prestige_4 = 2500;
    FIELDS(prestige_1, prestige_2, prestige_3, prestige_4)
  } trash_patch_reappear_time_in_sec;
  FIELDS(trash_patch_reappear_time_in_sec)
  int GetTrashReappearTime(int prestigeLevel) const;
};

// Under which names missions, timers and analytics know one kind of worker.
struct WorkerNames {
  const char *title, *speedTitle;
  const char *hire, *earning, *speed;
  void (MissionEventHandler::*reportHire)(int);
  // For analytics: a hire by advert. The timer of the rest after such hires. For analytics: a hire for gems.
  const char *advertPlacement, *restTimer, *gemEvent;
  static const WorkerNames& Of(MunicipalityType kind);
};

// One kind of worker as the player has raised it.
struct MunicipalityCurrentData {
  void SetUp(MunicipalityType kind, const WorkerTuning& tuning, int cap);
  int GetTotalCount() const { return hire.Level(); }
  // Older saves count the aircraft hired by adverts apart from the others: this adds them up.
  void CountThoseForAdverts();

  WorkerTuning tuning;
  UpgradeLine hire, speed, earning;
  AdvertHires advertHires;
  // How many aircraft were hired by adverts: they don't make the next one dearer. Below 0 while the save doesn't say.
  int givenForAdverts = -1;
};

// What is stored of the municipality, "HumanDataToSave".
struct MunicipalityRecord {
  MunicipalityCurrentData human, drone, heli;
  // Cleaners hired by a ticket or an advert stay when the last chapter begins.
  int cleanersGivenForAdverts = 0;
  bool isMunicipalityUnlock = false;
  MunicipalityCurrentData& Of(MunicipalityType kind) {
    return kind == MunicipalityType::Heli ? heli : kind == MunicipalityType::Drone ? drone : human;
  }
  void VisitFields(FieldVisitor& visitor);
};
