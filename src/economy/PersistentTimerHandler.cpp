#include "economy/PersistentTimerHandler.h"

#include "core/App.h"
#include "engine/Format.h"
#include "save/ScopeExtensions.h"

std::shared_ptr<TimerDetails> TimerDetails::GetTimerObject(std::string id, double seconds) {
  auto timer = std::make_shared<TimerDetails>();
  timer->id = std::move(id);
  timer->startDateTime = DateText(Time::Utc());
  timer->endDateTime = DateText(Time::Utc() + seconds);
  timer->remainTime = seconds;
  return timer;
}

std::string TimerDetails::FormatTimer(double seconds) {
  const int64_t whole = int64_t(std::max(0.0, seconds));
  if (whole < 3600) return fmt::format("{:02}:{:02}", whole / 60, whole % 60);
  return fmt::format("{}:{:02}:{:02}", whole / 3600, whole / 60 % 60, whole % 60);
}

static auto FindById(const std::vector<PersistentTimers::Timer>& timers, std::string_view id) {
  return std::find_if(timers.begin(), timers.end(), [&](const auto& timer) { return timer->id == id; });
}

PersistentTimers::Timer PersistentTimers::GetTimer(std::string_view id) const {
  for (const auto* timers : {&ended, &running}) {
    if (const auto found = FindById(*timers, id); found != timers->end()) return *found;
  }
  return nullptr;
}

PersistentTimers::Timer PersistentTimers::GetRunningTimer(std::string_view id) const {
  const Timer timer = GetTimer(id);
  return timer && !timer->isComplete ? timer : nullptr;
}

void PersistentTimers::WhenOver(const std::string& id, const Entity* owner, std::function<void()> goOn) {
  const auto end = [this, id, goOn = std::move(goOn)] {
    RemoveTimerByID(id);
    goOn();
  };
  const Timer timer = GetRunningTimer(id);
  if (timer) {
    timer->onTimerCompleted.Add(owner, end);
  } else {
    end();
  }
}

PersistentTimers::Timer PersistentTimers::Begin(const std::string& id, double seconds, bool useGameTimeOnly) {
  const Timer timer = TimerDetails::GetTimerObject(id, seconds);
  timer->useGameTimeOnly = useGameTimeOnly;
  RemoveTimerByID(id);
  AddTimerToList(timer);
  return timer;
}

void PersistentTimers::AddTimerToList(const Timer& timer) {
  if (timer->id.empty()) {
    LogError("ID can't be null");
  } else if (CheckIsTimerAvailable(timer->id)) {
    LogError("Same id Exist - {}", timer->id);
  } else {
    running.push_back(timer);
  }
}

void PersistentTimers::RemoveTimerByID(std::string_view id) {
  for (auto* timers : {&ended, &running}) {
    if (const auto found = FindById(*timers, id); found != timers->end()) timers->erase(found);
  }
}

// Owners may add and remove timers from within, also the one that is just ending.
void PersistentTimers::OnFrame() {
  // The computer has slept while the game was open, which the game only notices by this jump of the clock.
  if (std::abs(Time::Frame(Clock::Wall)) > 60) Anchor();
  if (!App::IsGameInitialized || (place.stopsWithPause && Time::PauseFactor() == 0)) return;
  // The timers that have ended or whose owners listen in each frame. Most only count down.
  std::vector<Timer> heard;
  for (const Timer& timer : running) {
    if (!timer->isComplete) timer->remainTime -= Time::Frame();
    if (timer->isComplete || timer->remainTime <= 0 || !timer->onTimerRunning.IsEmpty()) heard.push_back(timer);
  }
  for (const Timer& timer : heard) {
    const auto at = std::find(running.begin(), running.end(), timer);
    if (at == running.end()) continue;
    // Nobody is told of a timer that its owner has marked as ended himself.
    const bool wasComplete = timer->isComplete;
    if (!wasComplete && timer->remainTime > 0) {
      timer->onTimerRunning.Raise(*timer);
      continue;
    }
    timer->isComplete = true;
    running.erase(at);
    ended.push_back(timer);
    if (!wasComplete) timer->onTimerCompleted.Raise(timer->id);
  }
}

static boost::json::array ToList(const std::vector<PersistentTimers::Timer>& timers) {
  boost::json::array list;
  for (const auto& timer : timers) list.push_back(ToJson(*timer));
  return list;
}

void PersistentTimers::Store() {
  const boost::json::value saved = {{"listOfTimerDetails", ToList(running)}, {"completeTimerData", ToList(ended)}};
  AppStatic::DataSystem().SetObject(place.scope, place.key, saved);
}

// Compares timers in real time with the calendar. Those that have ended meanwhile end in the next frame.
void PersistentTimers::Anchor() {
  // If the player has changed the calendar, the timers' dates move with it. Clocks correct up to a minute by
  // themselves.
  const double turned = place.compared.TurnedSince();
  for (const Timer& timer : running) {
    if (timer->useGameTimeOnly) continue;
    std::optional<double> start = ParseDate(timer->startDateTime), end = ParseDate(timer->endDateTime);
    if (start && end && std::abs(turned) > 60) {
      timer->startDateTime = DateText(*start += turned);
      timer->endDateTime = DateText(*end += turned);
    }
    if (end) {
      // A timer that would begin in the future begins now: so nobody waits for longer than its whole time.
      if (start && Time::Utc() < *start) {
        timer->startDateTime = DateText(Time::Utc());
        timer->endDateTime = DateText(Time::Utc() + *end - *start);
      }
      timer->remainTime = *end - std::max(Time::Utc(), start.value_or(0));
    } else {
      LogError("{}: timer {} has no date for its end: \"{}\"", place.key, timer->id, timer->endDateTime);
    }
  }
  // The dates are only right together with the moment at which they were compared, so both are stored.
  Store();
  place.compared.SetNow();
}

void PersistentTimers::OnCreate() {
  struct Lists {
    std::vector<boost::json::value> listOfTimerDetails, completeTimerData;
    LOCAL_FIELDS(listOfTimerDetails, completeTimerData)
  };
  const Lists saved = AppStatic::DataSystem().GetObject(place.scope, place.key, Lists());
  const auto read = [&](const std::vector<boost::json::value>& list, std::vector<Timer>& timers) {
    for (const boost::json::value& one : list) {
      // A broken timer is left out, and the others are read.
      Guard(this, "a stored timer", [&] {
        const Timer timer = std::make_shared<TimerDetails>();
        FromJson(*timer, one, place.key);
        timers.push_back(timer);
      });
    }
  };
  read(saved.listOfTimerDetails, running);
  read(saved.completeTimerData, ended);
  AppStatic::OnPreSave().Add(this, [this] {
    if (App::IsGameInitialized) Store();
  });
  Anchor();
}

void PersistentTimers::OnPause(bool paused) {
  if (!paused) Anchor();
}
