#pragma once

#include "core/Singleton.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/Widget.h"

class GamePlayHudButtonView;

// The way from the town to the game on the board: a button that comes after the power plant's lesson, counts down once,
// and then opens it. It also runs the event's clock, which begins anew whenever it ends.
class LiveOppsGenerator : public SingletonBaseController<LiveOppsGenerator> {
 public:
  void OnCreate() override;

  // For scripts, which don't wait ten minutes.
  void EndCountDown();
  void OnClickLiveOpsButton();
  // Back to town: nothing of the board stays in memory.
  void DestroyLiveOpsObject();

  // The event's clock, for the labels of the game on the board.
  Event<TimerDetails> onTimerRunning;

 private:
  void Init();
  void ShowWidget();
  void CheckAndStartCountDownEventTimer();
  void OnCountDownTimerRunning(const TimerDetails& timer);
  void OnCountDownTimerCompleted();
  Routine PointOut();
  void CheckAndStartEventTimer();
  void OnEventTimerCompleted();

  Ref<PersistentTimers> timers;
  Ref<Button> liveOpsWidget;
  Ref<Surface> clockPlate;
  Ref<Text> eventTimerTMP;
  Ref<GamePlayHudButtonView> mark;
  int shownSeconds = -1;
  // Waits until the player has an eye for the button, and points at it then. A tap on the button ends the wait.
  RoutineHandle pointing;
  Ref<Component> liveOpsObjectRef;
};
