#pragma once

#include "core/GameChapter.h"
#include "core/Singleton.h"
#include "names/TownTypes.h"
#include "town/HousingData.h"

// A house at work: after a while somebody brings a ton of trash to its bin, and a truck fetches it and pays. It rests
// while it has no power, burns, or its bin is full.
class IndiHousingData : public Component {
 public:
  explicit IndiHousingData(int uniqueId) : uniqueId(uniqueId) {}
  void OnCreate() override;
  void PreInit(const HousingScriptable& tuning);
  // Lets the house work: called when its plot has been cleared, and at each start of the game after that.
  void Init();
  void OnFrame() override;

  const int uniqueId;
  HousingCurrentData currentData;
  bool isStartedTrashGeneration = false;
  // Set by the power plant.
  Observable<bool> isElectricityCut;
  bool isHouseBurning = false;

  float currentTrash() const { return currentData.currentTrash; }
  bool isFull() const { return currentTrash() >= currentData.BinCapacity(); }
  // What a ton from this house pays, before the multiplier for everything that the town earns.
  IdleCurrency EarningPerTon() const { return currentData.earning.Value(); }
  // The same without the chapter's multiplier.
  IdleCurrency UsualEarningPerTon() const { return currentData.earning.Value() / prestigeEarningMultiplier; }
  int GetTotalCurrentLevel() const { return currentData.earning.Level() + currentData.trashGeneration.Level(); }

  void OnDropTrashInTrashbin();
  void OnPickUpTrashFromTrashBin(float tons);
  void StartTimer();
  void SaveData();

  // The bin's content or size changed.
  Event<> onTrashChanged;
  // Raised when somebody shall carry a ton of trash to the bin.
  Event<> OnCompleteTimeAction;

  // The houses of each chapter are a zone.
  TownZoneType zoneType() const { return TownZoneType(GameChapter::ChapterOfPlot(uniqueId) + 1); }

 private:
  void SendSomebody();

  float prestigeEarningMultiplier = 1;
  bool isTimerRunning = false;
  bool isWaitingToSend = false;
};
