#pragma once

#include "chase/ChaseController.h"
#include "engine/Component.h"
#include "save/RecordFile.h"
#include "save/StoredValue.h"

class ChaseUIController;

ENUM(ChaseManagerState, Invalid, No_ChaseEvent_Active, ChaseEvent_InProgress, Ready_For_Next_Event_Trigger)

// The chase while it is awake: events wait here for their trigger point, and one at a time runs. Only the developers'
// tools wake it.
class ChaseSystem : public Component {
 public:
  // Null while it sleeps.
  static Ref<ChaseSystem> Instance();
  static void Init(bool enable);
  void OnCreate() override;

  // The first is called when a town is up, the second when it ends because the next scene is about to be built.
  void OnGameReady();
  void OnGameSceneChanged();

  // Takes the next event from the remote values.
  void FetchingLatestConfigs();
  void AddNewChaseEvent(const Internal_RemoteConfigChaseItem& chaseConfiguration);
  // Ends the running event, and forgets all earlier and waiting ones.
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
    // Events that wait for their trigger point. Of two with the same one the first begins.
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

  // Open only while a town runs, so that no other town's progress gets into the file.
  using File = HACK_FileBasedSavingMechanism<SavaDataModel>;
  std::optional<File> file;
  bool isReady = false;
  // Trigger points that came before the game was ready.
  std::vector<std::string> triggerPoints;
};
