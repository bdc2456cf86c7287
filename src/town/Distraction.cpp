#include "town/Distraction.h"

#include "economy/DataStructure.h"
#include "ui/Earn.h"

void Distraction::OnCreate() { DistractionManager::Instance()->distractionsList.push_back(this); }

void Distraction::StartDistractionCountDown(std::function<void(Distraction&)> done) {
  const DistractionWithFrequency& next = Engine::Get().random.Pick(distractionWithFrequencies);
  distractionType = next.distractionType;
  distractionStartTimeInSeconds = 0;
  OnDistractionComplete = std::move(done);
  isDistructionStart = true;
  timerInfo.remainTime = float(Engine::Get().random.Int(next.minFrequency, next.frequency));
  timerInfo.onTimerComplet = [this] { StartDistraction(); };
  GlobalTimerHandler::Instance()->AddTimer(timerInfo);
}

// One incident at a time is enough.
void Distraction::StartDistraction() {
  DistractionManager& manager = *DistractionManager::Instance();
  if (manager.running && manager.running.Get() != this) {
    timerInfo.remainTime = 20;
    return GlobalTimerHandler::Instance()->AddTimer(timerInfo);
  }
  manager.running = this;
  Find<IDistraction>()->DistractionMethod(OnDistractionComplete);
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
    next->StartDistractionCountDown([this](Distraction& ended) { OnDistractionComplete(ended); });
  }
}

void DistractionManager::OnDistractionComplete(Distraction& distraction) {
  distraction.isDistructionStart = false;
  running = {};
  std::erase(activeDistraction, Ref<Distraction>(&distraction));
  AddDistractionInList();
}

void DistractionManager::GiveRewardOnClickDistraction(const Ref<Component>& where) {
  Earn(where, DataStructure::Instance()->totalTrashTonCollected() * 10, GameCurrencyChangeId::Distraction);
}
