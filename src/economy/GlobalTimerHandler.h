#pragma once

#include "engine/Service.h"

class GlobalTimerHandler;

// A countdown in game time that lasts as long as its owner and the scene. Set it up, then add it to GlobalTimerHandler.
class TimerInfo {
 public:
  TimerInfo() = default;
  TimerInfo(const TimerInfo&) = delete;
  ~TimerInfo();

  float remainTime = 0;
  // The first is called once, when the time falls below zero, the second in each frame until then.
  std::function<void()> onTimerComplet, onTimerRunning;

 private:
  friend class GlobalTimerHandler;
  Ref<GlobalTimerHandler> handler;
};

class GlobalTimerHandler : public Service<GlobalTimerHandler> {
 public:
  // A timer that runs already isn't added again, but goes on with its new values.
  void AddTimer(TimerInfo& timer);
  void RemovTimerWithoutComplete(TimerInfo& timer);
  void OnFrame() override;

 private:
  bool IsRunning(const TimerInfo* timer) const {
    return std::find(timers.begin(), timers.end(), timer) != timers.end();
  }
  std::vector<TimerInfo*> timers;
};
