#include "missions/TaskListener.h"

TaskListener::TaskListener(Missions::MissionModel& mission, MissionTarget its)
    : taskInfo(mission.missionTaskModel), rewardModel(mission.rewardModel), target(std::move(its)) {
  taskInfo.targetValue = std::min(taskInfo.targetValue, IdleCurrency(target.most));
}

void TaskListener::Init() {
  IsTaskActivated = true;
  target.watch(this, [this](double amount) { Change(amount); });
  Change(0);
}

void TaskListener::Change(double amount) {
  if (!IsTaskActivated || taskInfo.IsCompleted()) return;
  const double goal = taskInfo.targetValue.RealValue();
  const double value = target.read ? target.read() : taskInfo.CurrentValue() + amount;
  // Sums of many loads miss the mark by a hair.
  const bool isDone = value > goal - 0.005 || (target.isComplete && target.isComplete());
  if (isDone) return Complete();
  if (value != taskInfo.CurrentValue()) taskInfo.SetCurrentValue(value);
  if (amount != 0) onUIChanged.Raise();
}

void TaskListener::Complete() {
  taskInfo.SetCurrentValue(taskInfo.targetValue.RealValue());
  taskInfo.SetCompleted(true);
  onTaskCompleted.Raise();
  onUIChanged.Raise();
}

void TaskListener::OnTaskSkip() {
  if (taskInfo.IsCompleted()) return;
  MakeFree();
  Complete();
}

void TaskListener::MakeFree() const {
  if (target.makeFree) target.makeFree();
}

void TaskListener::OnClickTask() { target.show(); }
