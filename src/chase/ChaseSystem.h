#pragma once

#include "chase/ChaseController.h"
#include "engine/Component.h"
#include "save/RecordFile.h"
#include "save/StoredValue.h"

class ChaseUIController;

ENUM(ChaseManagerState, Invalid, No_ChaseEvent_Active, ChaseEvent_InProgress, Ready_For_Next_Event_Trigger)

// The chase while it is awake: events wait here for their trigger point, and one at a time runs. Nobody wakes it but
// the developers' pages.
class ChaseSystem : public Component {
 public:
  // Null while it sleeps.
  static Ref<ChaseSystem> Instance();
  static void Init(bool enable);
  void OnCreate() override;

  // In a town that is up; until the next one is being built.
  void OnGameReady();
  void OnGameSceneChanged();

  // What the remote values say of the next event.
  void FetchingLatestConfigs();
  void AddNewChaseEvent(const Internal_RemoteConfigChaseItem& chaseConfiguration);
  // Ends the running event, and forgets all that ever were.
  void DeleteAll();
  void ClearCurrentChaseEvent();

  bool IsAnyChaseActive() const { return bool(controller); }
  ChaseManagerState CurrentState() const;
  // In seconds; 0 without an event.
  double GetRemainingTimeOfChaseEvent() const;

  Ref<ChaseController> controller;
  Ref<ChaseUIController> chaseWidgetUIController;

  // The chase's own time can be moved on, to try out an event's end.
  static double GetUTCTimeNow() { return Time::Utc() + *debugOffset; }
  static inline PerGame<double> debugOffset;

  const BoolProperty IsChaseFTUEDone{"ChaseFtueKey"};

 private:
  struct SavaDataModel {
    std::optional<Chase::RuntimeModel> activeEvent;
    // Of two with the same trigger the first one comes first.
    std::vector<Internal_RemoteConfigChaseItem> eventsFromRCEvents;
    std::vector<std::string> archivedAndActiveEvents;
    FIELDS(activeEvent, eventsFromRCEvents, archivedAndActiveEvents)
  };
  // Throws while there is no town.
  SavaDataModel& Saved();
  void TriggerPoint(const std::string& point);
  void CheckTriggerForConfiguration(const std::string& trigger);
  void ActivateChaseEvent(const Internal_RemoteConfigChaseItem& chaseConfiguration);
  void Run();

  // Nothing but the running town's own progress is ever saved.
  using File = HACK_FileBasedSavingMechanism<SavaDataModel>;
  std::optional<File> file;
  bool isReady = false;
  // Those that came before the game was ready.
  std::vector<std::string> triggerPoints;
};
