#pragma once

#include "engine/Record.h"
#include "engine/Service.h"
#include "save/KeptMoment.h"

// A named countdown that survives restarts. In real time it ends at a moment of the calendar, whether the game runs or
// not; in game time it only counts while the game does. What its end sets off isn't saved: after a restart the owner
// finds it by its name and listens again.
struct TimerDetails {
  std::string id;
  std::string startDateTime, endDateTime;
  bool isComplete = false;
  // An owner ends it early by setting this to 0.
  double remainTime = 0;
  bool useGameTimeOnly = false;

  Event<std::string> onTimerCompleted;
  // Raised in every frame until the end.
  Event<TimerDetails> onTimerRunning;

  static std::shared_ptr<TimerDetails> GetTimerObject(std::string id, double seconds);
  // "05:09", "25:01:01".
  static std::string FormatTimer(double seconds);

  FIELDS(id, startDateTime, endDateTime, isComplete, remainTime, useGameTimeOnly)
};

// A set of such timers; they count once the game has started up. The game's sets differ in where they are saved and in
// whether the player's pause holds them.
class PersistentTimers : public Component {
 public:
  using Timer = std::shared_ptr<TimerDetails>;

  struct Place {
    const char *scope, *key;
    bool stopsWithPause = true;
    // When the timers were last compared with the calendar.
    KeptMoment compared;
  };
  explicit PersistentTimers(Place place) : place(std::move(place)) {}

  // Starts a timer. One with the same name ends without a word.
  Timer Begin(const std::string& id, double seconds, bool useGameTimeOnly = false);
  // Refused, with an error logged, while the name is taken, also by a timer that has ended and wasn't removed yet.
  void AddTimerToList(const Timer& timer);
  // Running or ended; null when there is none.
  Timer GetTimer(std::string_view id) const;
  // Null once it has ended.
  Timer GetRunningTimer(std::string_view id) const;
  // Calls goOn when the timer has ended, or at once if it has or there is none. The timer is removed before that.
  void WhenOver(const std::string& id, const Entity* owner, std::function<void()> goOn);
  bool CheckIsTimerAvailable(std::string_view id) const { return GetTimer(id) != nullptr; }
  // Whether the timer has ended, and the timer itself: null if there is none.
  std::pair<bool, Timer> CheckIsTimerCompleted(std::string_view id) const {
    const Timer timer = GetTimer(id);
    return {timer && timer->isComplete, timer};
  }
  // Removes a timer without telling anybody. If there is none, nothing happens.
  void RemoveTimerByID(std::string_view id);
  void RemoveTimerByIDIfExist(std::string_view id) { RemoveTimerByID(id); }
  void RemoveAllCompleteTimer() { ended.clear(); }

  void OnCreate() override;
  void OnFrame() override;
  void OnPause(bool paused) override;

 private:
  void Anchor();
  void Store();

  const Place place;
  std::vector<Timer> running, ended;
};

class PersistentTimerHandler : public Service<PersistentTimerHandler, PersistentTimers> {
 public:
  PersistentTimerHandler()
      : Service({"global", "TimerData", true, {"global", "TimerDataTicks", "TimerDataRealtime", "TimerDataBoot"}}) {}
};

// For the game on the board, which runs while the town is paused.
struct MiniGame_PersistentTimerHandler : PersistentTimers {
  MiniGame_PersistentTimerHandler()
      : PersistentTimers(
            {"global",
             "MiniGame_TimerData",
             false,
             {"global", "MiniGame_TimerDataTicks", "MiniGame_TimerDataRealtime", "MiniGame_TimerDataBoot"}}) {}
};

// For what grows on the farm.
struct Farmland_PersistentTimerHandler : PersistentTimers {
  Farmland_PersistentTimerHandler()
      : PersistentTimers(
            {"farm_land",
             "Farmland_TimerData",
             true,
             {"farm_land", "Farmland_TimerDataTicks", "Farmland_TimerDataRealtime", "Farmland_TimerDataBoot"}}) {}
};
