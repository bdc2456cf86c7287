#include "buildings/Distraction.h"

#include "core/ScriptableObjectProvider.h"
#include "economy/DataStructure.h"
#include "services/AnalyticsTimer.h"
#include "ui/UIHandler.h"
#include "widgets/Earn.h"

const IncidentTuning& IncidentTuning::Get() { return ScriptableObjectProvider::Get<IncidentTuning>("incidents"); }

void Distraction::OnCreate() {
  if (!distractionWithFrequencies.empty()) DistractionManager::Instance()->distractionsList.push_back(this);
}

void Distraction::StartDistractionCountDown() {
  const DistractionWithFrequency& next = Engine::Get().random.Pick(distractionWithFrequencies);
  distractionType = next.distractionType;
  distractionStartTimeInSeconds = 0;
  isDistructionStart = true;
  timerInfo.remainTime = float(Engine::Get().random.Int(next.minFrequency, next.frequency));
  timerInfo.onTimerComplet = [this] { StartDistraction(); };
  GlobalTimerHandler::Instance()->AddTimer(timerInfo);
}

void Distraction::StartDistraction() {
  const Ref<DistractionManager> manager = DistractionManager::Instance();
  // An incident that the player overlooks for four minutes no longer keeps the next one waiting.
  const bool isBusy = manager->running && Time::Now(Clock::Game) < manager->startedAt + 240;
  if (isBusy || Time::Now(Clock::Game) < manager->quietUntil) {
    timerInfo.remainTime = 10;
    return GlobalTimerHandler::Instance()->AddTimer(timerInfo);
  }
  manager->running = this;
  manager->startedAt = Time::Now(Clock::Game);
  Find<IDistraction>()->DistractionMethod([manager](Distraction& ended) { manager->OnDistractionComplete(ended); });
}

void Distraction::LookForVictim(std::function<bool()> find, std::function<void()> giveUp, int patience) {
  search.Stop();
  search = Every(Clock::Game, 0, 1, [=, this, seconds = 0]() mutable {
    const bool isFound = find();
    if (!isFound && ++seconds < patience) return;
    search.Stop();
    if (!isFound) giveUp();
  });
}

void Distraction::ReportStart() {
  distractionStartTimeInSeconds = AnalyticsTimer::GetData().totalSeconds;
  DistractionManager::Instance()->onDistractionStart.Raise(distractionType);
}

void Distraction::OnHelp() const {
  // The player wants to watch the help arrive, so nothing else takes the camera away now.
  UIHandler::LetPlayerLook();
  DistractionManager::Instance()->onDistractionComplete.Raise(
      distractionType, AnalyticsTimer::GetData().totalSeconds - distractionStartTimeInSeconds);
}

void DistractionManager::AddDistractionInList() {
  std::vector<Ref<Distraction>> free;
  std::copy_if(distractionsList.begin(), distractionsList.end(), std::back_inserter(free),
               [](const Ref<Distraction>& one) { return !one->isDistructionStart; });
  const size_t needed = maxDistractionListCount - activeDistraction.size();
  if (free.size() < needed) {
    LogWarning("Make sure distruction list is more than maxdistraction count");
    return;
  }
  Engine::Get().random.Shuffle(free);
  free.resize(needed);
  for (const Ref<Distraction>& next : free) {
    activeDistraction.push_back(next);
    next->StartDistractionCountDown();
  }
}

void DistractionManager::OnDistractionComplete(Distraction& distraction) {
  distraction.isDistructionStart = false;
  // An incident that found no victim was never seen, so the player needs no rest from it.
  if (distraction.distractionStartTimeInSeconds > 0) KeepQuietFor(45);
  if (running == Ref<Distraction>(&distraction)) running = {};
  std::erase(activeDistraction, Ref<Distraction>(&distraction));
  AddDistractionInList();
}

void DistractionManager::GiveRewardOnClickDistraction(const Ref<Component>& where) {
  Earn(where, WithGlobalMultiplier(DataStructure::Instance()->totalTrashTonCollected() * 10),
       GameCurrencyChangeId::Distraction);
}
