#include "chase/ChaseSystem.h"

#include "chase/ChaseUIController.h"
#include "chase/DownloadAndCache.h"
#include "core/App.h"
#include "core/GameManager.h"
#include "core/TriggerPointsManager.h"
#include "platform/RemoteValues.h"
#include "save/ScopeExtensions.h"

static PerGame<Ref<ChaseSystem>> awake;

Ref<ChaseSystem> ChaseSystem::Instance() { return *awake; }

void ChaseSystem::Init(bool enable) {
  if (enable && !*awake) Engine::Get().Process().Create<ChaseSystem>();
  if (enable) return;
  LogInfo("ChaseManager:Chase is disable in RC data");
  DownloadAndCache::ClearAllCache();
  if (!*awake) return;
  if ((*awake)->chaseWidgetUIController) (*awake)->chaseWidgetUIController->DestroyUI();
  (*awake)->Destroy();
}

void ChaseSystem::OnCreate() {
  // Set before anything else, as the badge of an event that goes on asks for the system at once.
  *awake = this;
  TriggerPointsManager::AddListener(this, [this](const std::string& point) { TriggerPoint(point); });
  ChaseManager::gameReady->Add(this, &ChaseSystem::OnGameReady);
  ChaseManager::gameSceneChanged->Add(this, &ChaseSystem::OnGameSceneChanged);
  ChaseManager::taskTrigger->Add(this, [this](const ChaseTaskTriggerEventArgs& done) {
    if (controller) controller->TriggerTask(done);
  });
  AppStatic::OnPreSave().Add(this, [this] {
    if (file) file->Save();
  });
  if (App::IsGameInitialized) OnGameReady();
}

void ChaseSystem::OnGameReady() {
  if (std::exchange(isReady, true)) return;
  file.emplace(FileStoreConfig{"ChaseManager_v1.bin"});
  Guard(this, "the remote event of the chase", [this] { FetchingLatestConfigs(); });
  std::erase_if(file->savedData.eventsFromRCEvents, [](const Internal_RemoteConfigChaseItem& waiting) {
    return waiting.HasEndDateTimePassed(GetUTCTimeNow());
  });
  if (file->savedData.activeEvent) Run();
  for (const std::string& point : std::exchange(triggerPoints, {})) TriggerPoint(point);
  LogInfo("ChaseManager:UpdateSystemBasedOnSavedData : {}", EnumName(CurrentState()));
}

void ChaseSystem::OnGameSceneChanged() {
  isReady = false;
  if (controller) controller->Destroy();
  file.reset();
}

ChaseManagerState ChaseSystem::CurrentState() const {
  if (controller) return ChaseManagerState::ChaseEvent_InProgress;
  return file && !file->savedData.eventsFromRCEvents.empty() ? ChaseManagerState::Ready_For_Next_Event_Trigger
                                                             : ChaseManagerState::No_ChaseEvent_Active;
}

double ChaseSystem::GetRemainingTimeOfChaseEvent() const {
  return controller ? controller->runtimeModel.internal_RemoteConfig.end_time - GetUTCTimeNow() : 0;
}

ChaseSystem::SavaDataModel& ChaseSystem::Saved() {
  if (!file) throw std::runtime_error("the chase waits for a town");
  return file->savedData;
}

void ChaseSystem::FetchingLatestConfigs() {
  constexpr const char* key = "chase_event_config";
  if (!RemoteValues::Has(key)) return;
  const auto event = Internal_RemoteConfigChaseItem::Convert(ParseJson(RemoteValues::Json(key), key));
  if (!event.HasEndDateTimePassed(GetUTCTimeNow())) return AddNewChaseEvent(event);
  LogInfo("ChaseManager:Skipped expired event: {}", event.event_id);
}

void ChaseSystem::AddNewChaseEvent(const Internal_RemoteConfigChaseItem& chaseConfiguration) {
  SavaDataModel& data = Saved();
  // Loaded now, the pictures are there when the event begins.
  for (const std::string& picture : chaseConfiguration.theme.Pictures())
    Start(DownloadAndCache::DownloadTexture(picture, [](const auto&) {}));
  const std::string& id = chaseConfiguration.event_id;
  const std::vector<std::string>& known = data.archivedAndActiveEvents;
  if (std::ranges::find(known, id) != known.end())
    return LogInfo("ChaseManager:Skipped event, id is present in archive list : {}", id);
  std::vector<Internal_RemoteConfigChaseItem>& waiting = data.eventsFromRCEvents;
  const auto old = std::ranges::find(waiting, id, &Internal_RemoteConfigChaseItem::event_id);
  (old == waiting.end() ? waiting.emplace_back() : *old) = chaseConfiguration;
  LogInfo("ChaseManager:Added event:{}", id);
}

void ChaseSystem::TriggerPoint(const std::string& point) {
  if (!isReady) return triggerPoints.push_back(point);
  if (!controller) CheckTriggerForConfiguration(point);
}

void ChaseSystem::CheckTriggerForConfiguration(const std::string& trigger) {
  const std::vector<Internal_RemoteConfigChaseItem>& waiting = file->savedData.eventsFromRCEvents;
  const auto next = std::ranges::find_if(waiting, [&](const Internal_RemoteConfigChaseItem& event) {
    return event.trigger == trigger && event.IsDateRangeMatchWithCurrentTime(GetUTCTimeNow());
  });
  if (next != waiting.end()) ActivateChaseEvent(*next);
}

// An event with mistakes in it keeps waiting: its trigger point comes again, perhaps after a better configuration.
void ChaseSystem::ActivateChaseEvent(const Internal_RemoteConfigChaseItem& chaseConfiguration) {
  SavaDataModel& data = file->savedData;
  const std::string id = chaseConfiguration.event_id;
  try {
    data.activeEvent = Chase::RuntimeModel::GenerateEvenModel(chaseConfiguration);
  } catch (const WrongValue& problem) {
    return LogError("ChaseManager:Wrong chase config: {}: {}", id, problem.what());
  }
  data.activeEvent->startingTimeSinceTriggered = GetUTCTimeNow();
  std::erase_if(data.eventsFromRCEvents, [&](const auto& waiting) { return waiting.event_id == id; });
  data.archivedAndActiveEvents.push_back(id);
  file->Save();
  Run();
  TellOfChase("chase_bar_start", "chase");
}

void ChaseSystem::Run() {
  controller = Create<ChaseController>(*file->savedData.activeEvent);
  // The event ended while the player was away, and no reward waits.
  if (controller->RecalculateChaseState() == ChaseState::ReadyToClose) return ClearCurrentChaseEvent();
  chaseWidgetUIController = Engine::Get().Scene().Create<ChaseUIController>(controller);
}

void ChaseSystem::ClearCurrentChaseEvent() {
  SavaDataModel& data = Saved();
  if (chaseWidgetUIController) chaseWidgetUIController->DestroyUI();
  if (controller) controller->Destroy();
  data.activeEvent.reset();
  file->Save();
  ChaseExtension::DeleteChaseKey("last_chase_auto_open_time");
}

void ChaseSystem::DeleteAll() {
  ClearCurrentChaseEvent();
  file->savedData = SavaDataModel();
  file->Save();
  LogInfo("ChaseManager:Saved data cleared");
}
