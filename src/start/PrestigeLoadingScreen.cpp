#include "start/PrestigeLoadingScreen.h"

#include "core/App.h"
#include "core/ScriptableObjectProvider.h"
#include "engine/Texts.h"
#include "platform/RemoteValues.h"
#include "progression/PrestigeHandler.h"
#include "services/CommonDataModelForRemoteConfig.h"
#include "services/GeneralConfigManager.h"
#include "start/LoadingScene.h"

// In seconds of real time: then the game goes on with the settings that it has.
static constexpr double RC_WAIT_TIMEOUT_SECONDS = 30;

// Asks for the remote settings of the player's new situation and loads the new chapter.
class PrestigeLoadingScreen : public Component {
 public:
  void OnCreate() override {
    App::IsGameInitialized = false;
    using View = LoadingSceneReferenceHolder;
    view = Ui::Root(Layer::System).Create<View>(View::Waiting::Percent);
    // The old chapter is gone already: a missing network must not hold anybody up here.
    Start(Load());
  }

 private:
  Answer<> UpdateRC() const {
    Answer<> settings;
    settings.Give();
    Guard(this, "asking for the remote settings", [&] {
      CommonDataModelForRemoteConfig player;
      player.data.prestigeLevel = PrestigeHandler::CurrentPrestigeLevel();
      const boost::json::value attributes = ToJson(player.data);
      LogInfo("AnvraRemoteConfigController :: userAttributes :: {}", WriteJson(attributes, {2}));
      settings = RemoteValues::Fetch(attributes.get_object());
    });
    return settings;
  }

  Routine Load() {
    const double start = Time::Now(Clock::Real);
    const Answer<> settings = UpdateRC();
    float dummyProgress = 0;
    while (!settings.HasCome()) {
      dummyProgress = std::min(0.5f, dummyProgress + Time::Frame() * 0.1f);
      view->UpdateProgresBar(dummyProgress);
      if (Time::Now(Clock::Real) - start > RC_WAIT_TIMEOUT_SECONDS) {
        LogError("PrestigeLoadingScreen: remote config callback timed out, continuing with cached config");
        break;
      }
      co_await NextFrame();
    }
    // No town stands now that could hold the old ones.
    ScriptableObjectProvider::ReleaseInstance();
    GeneralConfigManager::Load();
    Start(GameSceneLoader::Load([this](float progress) { view->UpdateProgresBar(progress * 0.5f + 0.5f); }));
  }

  Ref<LoadingSceneReferenceHolder> view;
};

void BuildPrestigeLoadingScene(Object& scene) { scene.Create<PrestigeLoadingScreen>(); }
