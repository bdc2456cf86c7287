#pragma once

#include "services/InternetCheckController.h"
#include "start/LoadingSceneReferenceHolder.h"

// Where the game begins: it waits for the outside services, puts the player's records in order and loads the game scene
// of the stored chapter.
class LoadingScene : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;

  // Nobody finished a first start on this computer yet.
  static bool IsNewUser();
  static void SetNewUser(bool isNew);

  // To be called before a town comes up: corrects what is stored of its tutorials, and gives it what was bought on this
  // computer.
  static void PutRecordsInOrder();

  // Only the first call does something.
  void StartLoadingNextScene();
  void LoadNextScene();

 private:
  void ServiceIsReady();
  Routine StopWaiting();

  Ref<LoadingSceneReferenceHolder> currentScreen;
  Ref<InternetCheckController> internetCheckController;
  int servicesToWaitFor = 0;
  float lastProgress = 0;
  bool isStarted = false, isLoading = false;
};

// Loads the game scene of the stored chapter in place of the running one.
struct GameSceneLoader {
  // Calls "show" in each frame with the progress from 0 to 1.
  static Routine Load(std::function<void(float)> show);
};

void BuildLoadingScene(Object& scene);
