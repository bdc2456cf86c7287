#include "events/ChaseSystem.h"

#include "core/App.h"
#include "core/GameManager.h"
#include "core/TriggerPointsManager.h"
#include "events/ChaseUIController.h"
#include "events/DownloadAndCache.h"
#include "platform/RemoteValues.h"
#include "save/ScopeExtensions.h"

static PerGame<Ref<ChaseSystem>> awake;

Ref<ChaseSystem> ChaseSystem::Instance() { return *awake; }

void ChaseSystem::Init(bool enable) {
  if (enable && !*awake) *awake = Engine::Get().Process().Create<ChaseSystem>();
  if (enable) return;
  DownloadAndCache::ClearAllCache();
  if (!*awake) return;
  if ((*awake)->chaseWidgetUIController) (*awake)->chaseWidgetUIController->DestroyUI();
  (*awake)->Destroy();
}

void ChaseSystem::OnCreate() {
  TriggerPointsManager::AddListener(this, [this](const std::string& point) { TriggerPoint(point); });
  ChaseManager::taskTrigger->Add(this, [this](const ChaseTaskTriggerEventArgs& done) {
    if (controller) controller->TriggerTask(done);
  });
  AppStatic::OnPreSave().Add(this, [this] {
    if (file) file->Save();
  });
  GameManager::OnGameInitializedStaticEvent->Add(this, &ChaseSystem::OnGameReady);
  Engine::Get().onSceneEnding.Add(this, &ChaseSystem::OnGameSceneChanged);
  if (App::IsGameInitialized) OnGameReady();
}

void ChaseSystem::OnGameReady() {
  if (std::exchange(isReady, true)) return;
  file.emplace(FileStoreConfig{"ChaseManager_v1.bin"});
  Guard(this, "the remote event of the chase", [this] { FetchingLatestConfigs(); });
  std::erase_if(file->savedData.eventsFromRCEvents,
                [](const auto& waiting) { return waiting.second.HasEndDateTimePassed(GetUTCTimeNow()); });
  if (file->savedData.activeEvent) Run();
  for (const std::string& point : std::exchange(triggerPoints, {})) TriggerPoint(point);
}

void ChaseSystem::OnGameSceneChanged() {
  isReady = false;
  if (controller) controller->Destroy();
  file.reset();
}

void ChaseSystem::FetchingLatestConfigs() {
  constexpr const char* key = "chase_event_config";
  if (!RemoteValues::Has(key)) return;
  const auto event = Internal_RemoteConfigChaseItem::Convert(ParseJson(RemoteValues::Json(key), key));
  if (!event.HasEndDateTimePassed(GetUTCTimeNow())) AddNewChaseEvent(event);
}

void ChaseSystem::AddNewChaseEvent(const Internal_RemoteConfigChaseItem& chaseConfiguration) {
  const auto& [background, title, icon, badge] = chaseConfiguration.theme;
  for (const std::string& picture : {background, title, icon, badge})
    Start(DownloadAndCache::DownloadTexture(picture, [](const auto&) {}));
  const std::string& id = chaseConfiguration.event_id;
  const std::vector<std::string>& known = file->savedData.archivedAndActiveEvents;
  if (std::ranges::find(known, id) != known.end()) return LogInfo("ChaseManager:{} was there already", id);
  file->savedData.eventsFromRCEvents[id] = chaseConfiguration;
}

void ChaseSystem::TriggerPoint(const std::string& point) {
  if (!isReady) return triggerPoints.push_back(point);
  if (controller) return;
  for (const auto& [id, waiting] : file->savedData.eventsFromRCEvents) {
    if (waiting.trigger == point && waiting.IsDateRangeMatchWithCurrentTime(GetUTCTimeNow()))
      return ActivateChaseEvent(std::string(id));
  }
}

// One that can't be waits on: its trigger point comes again, and perhaps a better configuration.
void ChaseSystem::ActivateChaseEvent(const std::string& id) {
  SavaDataModel& data = file->savedData;
  try {
    data.activeEvent = Chase::RuntimeModel::GenerateEvenModel(data.eventsFromRCEvents[id]);
  } catch (const WrongValue& problem) {
    return LogError("ChaseManager:Wrong chase config: {}: {}", id, problem.what());
  }
  data.activeEvent->startingTimeSinceTriggered = GetUTCTimeNow();
  data.eventsFromRCEvents.erase(id);
  data.archivedAndActiveEvents.push_back(id);
  file->Save();
  TellOfChase("chase_bar_start", "chase");
  Run();
}

void ChaseSystem::Run() {
  controller = Create<ChaseController>(*file->savedData.activeEvent);
  // It ended while the player was away, and nothing of it is left.
  if (controller->State() == ChaseState::ReadyToClose) return ClearCurrentChaseEvent();
  chaseWidgetUIController = Engine::Get().Scene().Create<ChaseUIController>(controller);
}

void ChaseSystem::ClearCurrentChaseEvent() {
  if (chaseWidgetUIController) chaseWidgetUIController->DestroyUI();
  if (controller) controller->Destroy();
  file->savedData.activeEvent.reset();
  file->Save();
  ChaseExtension::DeleteChaseKey("last_chase_auto_open_time");
}

void ChaseSystem::DeleteAll() {
  ClearCurrentChaseEvent();
  file->savedData = SavaDataModel();
  file->Save();
}
