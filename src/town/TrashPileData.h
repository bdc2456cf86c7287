#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Widget.h"

class Person;

// The label at the foot of a pile: how much of it is gone.
class TrashPileCount : public Component {
 public:
  explicit TrashPileCount(Vec3 foot) : foot(foot) {}
  void OnCreate() override;
  void UpdateText(const std::string& text);
  void UpdateFillImage(float part) { fillImage->Set(part); }

 private:
  const Vec3 foot;
  Ref<Pin> pin;
  Ref<Text> countText;
  Ref<Gauge> fillImage;
};

// The trash on one plot. Collectors first reserve what they will take, and carry it away when they are there, so that a
// pile never hands out more than it has. What stands on the plot begins to work when the pile is gone.
class TrashPileScript : public Component {
 public:
  explicit TrashPileScript(int uniqueId) : uniqueId(uniqueId) {}
  void OnCreate() override;
  void PreInit(int size);
  void Init();

  const int uniqueId;
  // How many tons lie here at first.
  int maxCount = 1;
  float totalTruckLoaded = 0, previosTruckLoaded = 0;
  // Tons that collectors have reserved and not taken yet. Those who are on their way again after a restart reserve
  // anew.
  float truckStartedForThisPile = 0;
  bool isComplete = false;

  bool CanStartForThisPile() const {
    return !isComplete && totalTruckLoaded + truckStartedForThisPile < float(maxCount);
  }
  float GetRemaingTrash() const { return float(maxCount) - (truckStartedForThisPile + totalTruckLoaded); }
  int remainTrashToClean() const { return maxCount - int(totalTruckLoaded); }
  bool IsTrashPileCleared() const { return isComplete; }
  // Estimated by the last loads; 0 until there were some.
  float MinutesLeft() const;
  void IncreaseTrcuckStarted(float tons) { truckStartedForThisPile += tons; }
  void DecreaseTrcuckStarted(float tons) { truckStartedForThisPile -= tons; }
  // From the middle of its plot to the edge that lies towards the viewer: signs stand there, and the ruin stays in
  // sight.
  Vec3 Foot() const;
  // A collector takes its tons away.
  void DecreasePile(float tons);
  // Raised with the tons just taken.
  Event<float> OnTruckLoadedFromTrashPile;

  // For a save of an older version, in which the house is at work although its plot isn't marked as cleared.
  void UpdateDataIfGameUpgradedAndHouseUpgraded();
  void SaveRemainPickUp();
  // Marks a pile as cleared in the save alone: the town shows it after the next start.
  static void StoreAsCleared(int id);

 private:
  void ReadRemainPickUp();
  // Marks the pile as cleared, in the save, too.
  void MarkComplete();
  void Complete();
  void RefreshLabel();
  // Tells analytics of each full tenth that the last load has reached.
  void Trigger_TrashPileProgressEvent() const;
  std::string Key(const char* name) const { return Key(name, uniqueId); }
  static std::string Key(const char* name, int id) { return name + std::to_string(id); }

  Ref<TrashPileCount> trashPileCount;
  // The last loads: when each was taken, and how much had been taken by then.
  struct Load {
    double time;
    float tonsTaken;
  };
  std::deque<Load> lately;
};

// All piles of the old town, and which of them a collector is sent to.
class TrashPileData : public SingletonBaseController<TrashPileData>, public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  // The pile with the fewest tons reserved; empty when none of this chapter's open piles has any left.
  Ref<TrashPileScript> GetTrashPileForTruck();
  bool IsTrashPileIsEmpty() { return !GetTrashPileForTruck(); }
  // Empty for an unknown id.
  Ref<TrashPileScript> GetTrashPileData(int uniqueId) const;
  bool IsTrashPileClearOfThisPrestige(int id) const;
  bool IsAllTrashPileClearOfThisPrestige() const { return IsTrashPileClearOfThisPrestige(trashPileLimit); }
  int GetTotalCompletedTrashPileCount() const;
  // How many people were found under the first piles.
  int GetPopulationCount_AfterTrashPileClear() const;
  bool IsAnyHomeVisible() const { return currentTrashPile > 0; }
  // Before the depot's tutorial the piles open one by one.
  void SetTrashPileToCollectAtA_Time();
  void OnCompleteFTUE_Intro();
  void SaveTrashPileData();
  // Announces a family that was found under a pile.
  void EnableRescueAlert(const std::string& family);
  // Raised with the people who were found under a pile: they stand in the street, and from now on they live in the
  // town.
  Event<std::vector<Ref<Person>>> onRescued;

  // By id.
  std::vector<Ref<TrashPileScript>> trashPiles;
  // How many are cleared.
  int currentTrashPile = 0;
  int maxTrashAtTime = 3;
  // The last pile of this chapter.
  int trashPileLimit = 5;

 private:
  std::pair<int, int> Range() const;
};
