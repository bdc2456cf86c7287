#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "progression/CitizenManager.h"
#include "progression/PopulationBaseData.h"
#include "save/StoredRecord.h"

// As the town gets cleaner, families ask to move in, each at its own number of tons. The first one asks in a popup, all
// others wait in the panel behind the number of people. Who was let in walks the streets and pays a little.
class PopulationLogicController : public SingletonBaseController<PopulationLogicController>,
                                  public IDataInitialize,
                                  public IDelayDataInitialize {
 public:
  struct FamilyInfoToSave {
    std::string familyId;
    int prestigeLevel = 0, targetedTrashCount = 0;
    // How many of the family live here: nobody, one, or all three.
    int totalAcceptedMember = 0;
    bool isPopupShownAlready = false;
    int perMinEarning = 0;
    // The whole family is here.
    bool m_isGetWithRvOrDiamonds = false;
    FIELDS(familyId, prestigeLevel, targetedTrashCount, totalAcceptedMember, isPopupShownAlready, perMinEarning,
           m_isGetWithRvOrDiamonds)
  };
  struct DataToSave {
    int currentLevel = -1;
    // The popup has explained what families want.
    bool isFirstTimeOpen = false;
    // Of all chapters so far.
    std::vector<FamilyInfoToSave> listOfFamilyData;
    // All families of a chapter were bought at once.
    bool isP1IapDone = false, isP2IapDone = false, isP3IapDone = false, isP4IapDone = false;
    FIELDS(currentLevel, isFirstTimeOpen, listOfFamilyData, isP1IapDone, isP2IapDone, isP3IapDone, isP4IapDone)

    // Null when the family was never heard of.
    FamilyInfoToSave* GetDataByFamilyId(std::string_view id);
    bool& IsIapDone(int prestigeLevel);
    int Members(const FamilyInfoToSave& family);
    // What each member pays now.
    CitizenPay PayOf(const FamilyInfoToSave& family);
    // All who were let in, and the mayor.
    int GetTotalPopulation();
  };

  void PreInit() override { dataToSave.Load(); }
  void Init() override;
  void DelayInit() override;

  // The chapter's families in the order in which they ask.
  const std::vector<Family>& Families() const;
  FamilyInfoToSave& Record(const Family& family) { return *dataToSave->GetDataByFamilyId(family.familyId); }
  bool HasReached(const Family& family);
  bool IsWhole(const Family& family) {
    return Record(family).m_isGetWithRvOrDiamonds || dataToSave->IsIapDone(Record(family).prestigeLevel);
  }
  // The family asks to move in, and isn't whole yet.
  bool IsWaiting(const Family& family) { return HasReached(family) && !IsWhole(family); }

  // Lets one member or the whole family in; those who are here already count. What it costs was paid before.
  void AcceptPopulation(bool isWithRvOrGems, const Family& family);
  // Lets all families in that still wait when the chapter ends, as the next one has its own. Of those that cost
  // something only one member comes.
  void LetInWhoWaits();
  // Whether the player has bought all families of one of the first three chapters.
  bool HasBoughtFamilies() const {
    return dataToSave->isP1IapDone || dataToSave->isP2IapDone || dataToSave->isP3IapDone;
  }
  // The store has sold all families of a chapter.
  void OnIAPPurchased(int prestigeLevel);

  // Everyone who lives here, also those who were found under trash.
  int GetTotalPOpulation();
  static void UpdatePopulationCount();
  // Counts the people of the fourth chapter's new town.
  std::function<int()> countNewTown;
  // There is still somebody to let in.
  bool CanDisplayPanel();
  void DisplayPanel();

 private:
  void CheckAndDisplayPopulationPanel();
  void DisplayPopulationPopup(const Family& family);
  Routine WaitAndDisplayPopup(std::string familyId);
  void CheckAnyFamilyLeftForAccept();
  void GenerateCitizen3dCharacter();

  StoredRecord<DataToSave> dataToSave{this, "population", "populationData_v1"};
  bool isReady = false;
  // The tons at which the chapter's next family asks.
  int targetTrashCount = 0;
  bool isPopupWaiting = false;
};
