#include "cloud/ProgressSwitchController.h"

#include "core/GameManager.h"
#include "platform/Shop.h"
#include "save/TownOnTrial.h"

bool ProgressSwitchController::IsTown(std::string_view save) {
  try {
    const boost::json::value document = ThreadedFileOperations::ParseSave(save, "the town");
    for (const boost::json::value& scope : document.at("scopes").get_array()) {
      const boost::json::value* data = scope.get_object().if_contains("data");
      if (data && data->is_object() && !data->get_object().empty()) return true;
    }
    throw std::runtime_error("nothing is in it");
  } catch (const std::exception& problem) {
    LogError("This is no town's save: {}", problem.what());
    return false;
  }
}

bool ProgressSwitchController::StartSwitching(Arguments arguments) {
  if (instance) {
    LogWarning("Another town is on its way already");
    return false;
  }
  if (arguments.HasStringFileData ? !IsTown(arguments.Data) : !arguments.UseRemoteData) return false;
  // The old town is saved once more, as it is now; from here on its file doesn't change.
  AppStatic::DataSystem().SaveSystem(false);
  TownOnTrial::isStarting = true;
  instance = Engine::Get().Process().Create<ProgressSwitchController>(std::move(arguments));
  Engine::Get().LoadScene(progressSceneName);
  return true;
}

void ProgressSwitchController::OnCreate() {
  Engine::Get().onSceneLoaded.Add(this, [this](const std::string& scene) {
    if (scene == progressSceneName) SwitchProgress();
  });
}

void ProgressSwitchController::SwitchProgress() {
  if (arguments.OnProgressSwitchSceneLoaded) arguments.OnProgressSwitchSceneLoaded();
  if (arguments.HasStringFileData) AppStatic::DataSystem().ReplaceSystemByJson(arguments.Data);
  arguments.Data = {};
  GameManager::OnGameInitializedStaticEvent->Add(this, &ProgressSwitchController::Finish);
  Engine::Get().LoadScene("LoadingPrestige");
}

void ProgressSwitchController::Finish() {
  TownOnTrial::isStarting = false;
  AppStatic::DataSystem().SaveSystem(false);
  Adverts::Get().SetAdFree(GameManager::Instance()->isAnyIapDone);
  GameManager::Instance()->RefreshSuperProperty();
  // What the player has bought on this machine is given to the new town, too.
  Shop::Get().TellOfAll();
  const std::function<void()> finished = std::move(arguments.OnProgressSwitchFinished);
  Destroy();
  if (finished) finished();
}
