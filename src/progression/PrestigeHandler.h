#pragma once

#include "core/GameChapter.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Event.h"
#include "engine/Record.h"

class Button;
class CommonTransitionSpineAnimation;

// When a chapter began and ended, in seconds of play and in starts of the game.
struct PrestigeRelatedData {
  float unlockTime = 0, completedTime = 0;
  int gameBootCountWhenUnlocked = 0, gameBootCountWhenCompleted = 0;
  FIELDS(unlockTime, completedTime, gameBootCountWhenUnlocked, gameBootCountWhenCompleted)
};

// Leads from one chapter to the next: shows what only some of them have, ends the one and begins the other.
class PrestigeHandler : public SingletonBaseController<PrestigeHandler>, public IDataInitialize, public GameChapter {
 public:
  // Parts of the scene that only some chapters show; whoever builds them enters them here. The third chapter hides
  // those in the last list, and shows its own instead.
  std::vector<Ref<Object>> pre_1_object, pre_2_object, pre_3_object, pre_3_object_ObjectToDisable;
  // The third chapter's warehouse, and its building site while the chapter's tutorial plays.
  Ref<Object> wareHouse_Assets, wareHouse_Construction_Assets;

  void PreInit() override;
  void Init() override;

  // All missions of the chapter are done. A screen that leads to the next chapter comes again until the player goes
  // there.
  static bool IsReadyToPrestige();
  static void SetReadyToPrestige(bool isReady);
  void TriggerNextPrestige();
  // Shows that screen if the player is ready; the last chapter has none.
  void CheckAndEnablePrestigeUI_new();
  void DisplayPrestigeScreen();
  // The screen that leads to the next chapter; empty until it was first shown.
  Ref<CommonTransitionSpineAnimation> GetScreen() const { return prestigeCommonScreenView; }

  // Leaves the chapter for the next one, and loads it. For the save it is one step: whatever happens meanwhile, the
  // player is in the old chapter or in the new one, whole.
  void DoPrestige();

  // Notes when the chapter ended. To be called before the level rises.
  void OnPrestigeComplete();
  Event<PrestigeRelatedData> onPrestigeCompletedEvent;

  // A chapter begins: its page, then the camera glides to the new quarter, the wind takes the clouds away, and the
  // first tutorial there starts. Who leaves before its end sees all of it again.
  void StartChapter_2();
  void StartChapter_3();
  // The action follows once the new mayor's gift is unpacked. Who leaves after that goes on with the action.
  void StartChapter_4(std::function<void()> action);
  void DisplayChapterStartScreen(std::function<void()> action);
  void DisplayTreasureRewardScreen(std::function<void()> action);

 private:
  struct PrestigeAGSSavedData {
    int version = 1;
    std::map<std::string, PrestigeRelatedData> prestigeRelatedDatas;
    FIELDS(version, prestigeRelatedDatas)
  };
  void OnPrestigeStarted();
  void ContinueChapter();
  void CameraPanOnCloudAndDoAnim(int chapter, std::function<void()> done);
  void ShowPrestigeButton();

  PrestigeAGSSavedData prestigeAGSSavedData;
  Ref<CommonTransitionSpineAnimation> prestigeCommonScreenView;
  // The button in the corner for players who have put the next chapter off.
  Ref<Button> prestigeButton;
};
