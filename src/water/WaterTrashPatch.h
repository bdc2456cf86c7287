#pragma once

#include "economy/GlobalTimerHandler.h"
#include "engine/Model.h"
#include "engine/Record.h"

// One patch of trash on the river, as it is stored.
struct WaterTrashPatchSaveDataModel {
  int index = -1;
  bool isCollected = false;
  // Seconds of play until it is back; 0 stands for the whole time.
  float remainingTimer = 0;
  FIELDS(index, isCollected, remainingTimer)
};

// Trash that drifts around its place on the river, in water that it makes murky. A boat takes it away, and after a
// while there is new trash.
class WaterTrashPatch : public Component {
 public:
  WaterTrashPatch(WaterTrashPatchSaveDataModel& saved, float resetPatchCounter)
      : dataForSave(saved), resetPatchCounter(resetPatchCounter) {}
  void OnCreate() override;
  void OnFrame() override;
  void OnSeen() override;

  bool IsWaiting() const { return !dataForSave.isCollected && !isAssignForBoat && !isOutOfReach; }
  // A boat takes the trash, which vanishes within so many seconds.
  void SetCollected(float seconds);

  // A boat is on its way.
  bool isAssignForBoat = false;
  // No boat can get there.
  bool isOutOfReach = false;

 private:
  void SetActivePatch();
  void StartTimer(float seconds);
  void Show(float part);
  void Swim();
  float Phase() const;

  WaterTrashPatchSaveDataModel& dataForSave;
  const float resetPatchCounter;
  TimerInfo timer;
  Ref<Model> trash, murk, ducks;
  Vec3 home;
};
