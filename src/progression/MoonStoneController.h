#pragma once

#include "core/Singleton.h"
#include "engine/Model.h"
#include "engine/Record.h"
#include "engine/Widget.h"
#include "widgets/WorldButton.h"

class MoonStoneController;

// A stone that fell from the sky. Whoever taps it has it.
class MoonStone : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;
  void OnClickOnStone();
  // 1 while it is fresh; then it fades.
  void SetGlow(float part);
  Ref<WorldButton> worldButton;

 private:
  Ref<Model> model, beam;
  float age = 0;
};

// What designers set for them, in seconds of play: content/tuning/moonstones.json.
struct MoonStoneTuning {
  // The next ones fall after a time between these two, so many at once, and lie there for so long.
  float frequency_min = 0, frequency_max = 0;
  size_t moonStoneCount = 0;
  float display_time = 0;
  FIELDS(frequency_min, frequency_max, moonStoneCount, display_time)
};

// From time to time meteors bring a few moonstones, which lie there for a while. That begins when the guide has shown
// the first one.
class MoonStoneController : public SingletonBaseController<MoonStoneController> {
 public:
  void OnFirstFrame() override;
  void OnFrame() override;
  // One of the stones was taken.
  void OnClickOnStone(const Ref<MoonStone>& stone);
  // For the guide: the first one falls here.
  Vec3 GetMoonStonePointForFTUE() const;
  void GenerateForMoonStoneForFTUE();
  std::vector<Ref<MoonStone>> currentMoonStone;
  // Lets stones fall at once.
  void FallNow();

 private:
  Routine AwaitTutorial();
  void OnTutorialDone();
  Routine StartMoonStoneAppearCountDown();
  void GenerateMoonStones();
  void SpawnAndSetMoonStone(Vec3 place, float delay);
  void OnCompleteTimer();
  // The counter tells that something lies about and for how long, and leads there.
  void UpdateMoonStoneIcon();
  void ShowAlert();
  void FocusOnMoonStone();
  Ref<Gauge> moonStoneActiveProgress;
  // The button that leads to the stones, as long as some lie in town.
  Ref<Button> badge;
  // Until the stones in town are gone.
  float secondsLeft = 0;
  RoutineHandle cycle;
};
