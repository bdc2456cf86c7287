#pragma once

#include "core/Singleton.h"
#include "save/StoredValue.h"
#include "ui/WorldButton.h"

class MoonStoneController;

// A stone that fell from the sky. Whoever taps it has it.
class MoonStone : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;
  void OnClickOnStone();
  Ref<WorldButton> worldButton;

 private:
  float age = 0;
};

// From time to time meteors bring a few moonstones, for a minute and a half. It begins when the guide has shown the
// first one.
class MoonStoneController : public SingletonBaseController<MoonStoneController> {
 public:
  void OnFirstFrame() override;
  // One of the stones was taken.
  void OnClickOnStone(const Ref<MoonStone>& stone);
  // For the guide: the first one falls here.
  Vec3 GetMoonStonePointForFTUE() const;
  void GenerateForMoonStoneForFTUE();
  std::vector<Ref<MoonStone>> currentMoonStone;

 private:
  Routine StartMoonStoneAppearCountDown();
  void SpawnAndSetMoonStone(Vec3 place, float delay);
  void OnCompleteTimer();
  // The counter tells that something lies about, and leads there.
  void UpdateMoonStoneIcon();
  Tween moonStoneDisAppearTweener;
  RoutineHandle cycle;
};
