#include "start/PrestigeLoadingScreen.h"

#include "core/App.h"
#include "save/TownOnTrial.h"
#include "services/AnvraRemoteConfigController.h"
#include "start/LoadingScene.h"

// Asks for the remote settings of the player's new situation and loads the new chapter.
class PrestigeLoadingScreen : public Component {
 public:
  void OnCreate() override {
    App::IsGameInitialized = false;
    if (TownOnTrial::isStarting) LoadingScene::PutRecordsInOrder();
    using View = LoadingSceneReferenceHolder;
    view = Ui::Root(Layer::System).Create<View>(View::Waiting::Percent);
    // The old chapter is gone already: a missing network must not hold anybody up here.
    Start(Load());
  }
  void OnFrame() override {
    if (isLoading) return;
    dummyProgress = std::min(0.5f, dummyProgress + Time::Frame() * 0.1f);
    view->UpdateProgresBar(dummyProgress);
  }

 private:
  Routine Load() {
    co_await AnvraRemoteConfigController::Refresh();
    isLoading = true;
    Start(GameSceneLoader::Load([this](float progress) { view->UpdateProgresBar(progress * 0.5f + 0.5f); }));
  }

  float dummyProgress = 0;
  bool isLoading = false;
  Ref<LoadingSceneReferenceHolder> view;
};

void BuildPrestigeLoadingScene(Object& scene) { scene.Create<PrestigeLoadingScreen>(); }

void BuildProgressSwitchScene(Object& /*scene*/) {
  using View = LoadingSceneReferenceHolder;
  Ui::Root(Layer::System).Create<View>(View::Waiting::Percent);
}
