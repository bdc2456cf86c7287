#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Singleton.h"
#include "municipality/MunicipalityData.h"

class ComposterQueue;
class Distraction;
class HumanTrashCollecter;
class IncidentSign;
class TrashPatches;

// The municipality. It sends its cleaners out, one after the other, to the litter in the streets, and has its own
// drones and helicopters for what lies farther away.
class MunicipalityManager : public SingletonBaseController<MunicipalityManager, LockedBuilding>,
                            public IDataInitialize,
                            public IDistraction {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  // What is stored of it.
  MunicipalityRecord dataToSave;
  MunicipalityCurrentData& GetData(MunicipalityType kind) { return dataToSave.Of(kind); }
  // In which chapter the kind can be had first, from 0.
  static int FirstChapter(MunicipalityType kind) { return int(kind) - 1; }
  bool IsUnlocked() const override { return dataToSave.isMunicipalityUnlock; }
  // For an advert; after a few of them nobody else comes for half a day.
  void HireUsingRV(MunicipalityType kind);
  bool CanHireUsingRV(MunicipalityType kind);
  int GetTotalHiredCleanersCount() const { return dataToSave.human.GetTotalCount(); }

  Ref<TrashPatches> cityPatches, dronePatches;

  // --- For its cleaners
  Vec3 Door() const;
  float WalkingSpeed() const;
  float CleaningTime() const { return baseCleaningTimer; }
  // Takes what they have swept up, once it is open. Each fourth one brings his load home, unless designers want another
  // one or none to do so.
  ComposterQueue* composter = nullptr;
  bool IsNextForComposter();
  // Waits for a patch.
  void Enqueue(const Ref<HumanTrashCollecter>& cleaner) { humanTrashCollecterQueu.push_back(cleaner); }
  // Each sixth patch another one goes with it.
  void OnTrashPatchCleanedByHuman();
  // What a patch pays, where it was, or a flight.
  void GiveEarning(const Ref<Component>& where, MunicipalityType kind);
  std::vector<Ref<HumanTrashCollecter>> humanTrashCollectersList;
  // One of them gets hungry, thirsty or into a chat.
  void DistractionMethod(std::function<void(Distraction&)> done) override;
  // Offers let them all hurry for a while.
  float humanSpeedMulOffer = 1;

  std::vector<UpgradeLine*> Lines() override;
  // It grows with all whom it has hired.
  int GetCurrentLevel() override { return GetAllHire(&UpgradeLine::Level); }
  int GetMaxUpgradeLevel() override { return GetAllHire(&UpgradeLine::Cap); }
  void RegistarUpgradeListner(const Entity* owner, std::function<void(int level)> listener) override;

 protected:
  void OnUnlocked() override;
  void OpenPanel() override;

 private:
  int GetAllHire(int (UpgradeLine::*what)() const) const;
  void OpenForWork();
  void SpawnHumanTrashCollecter();
  // The first one leaves at once, the next ones with a few seconds between them.
  void CheckAndDequeue();

  bool FindCleanerForDistraction();
  void HelpCleaner();

  Ref<Distraction> distraction;
  std::function<void(Distraction&)> onCompleteDistraction;
  // The first one of all does so before the door, where the player finds him: he gets his patch there.
  Ref<HumanTrashCollecter> firstToForget;
  bool isReadyForCollectDummyPatch = false;
  Ref<HumanTrashCollecter> distractedClener;
  Ref<IncidentSign> distractionSign;
  Tween distractionEnd;
  std::deque<Ref<HumanTrashCollecter>> humanTrashCollecterQueu;
  double nextMayLeaveAt = 0;
  float baseCleaningTimer = 20;
  int trashPatchCleanByHumanCounter = 0, cleanersBefore = 0;
};
