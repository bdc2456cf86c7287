#include "core/App.h"

#include <charconv>

#include "core/GameVersionInfoManager.h"
#include "engine/Preferences.h"
#include "save/ScopeExtensions.h"

static constexpr const char* game_upgrade_key = "m_currentVersion_987654321";
static constexpr const char* game_upgrade_key_previous_version = "m_currentVersion_987654321_previousVersion";

void App::OnCreate() { IsPrestigeLevelSwitching = false; }

void App::InvokeWithTryCatch(const std::function<void()>& action) {
  try {
    action();
  } catch (const std::exception& failure) {
    LogError("Error :: {}", failure.what());
  }
}

void App::MarkAsFailed(const Ref<Component>& module) { Instance()->failedModules.push_back(module); }

bool App::MaySave(const Component& module) {
  if (!IsGameInitialized || IsPrestigeLevelSwitching || !IsStoreDataOnDestroy) return false;
  const Ref<App> app = Instance();
  if (!app) return true;
  // A module's parts may not save either once it has failed: a house knows nothing when the houses couldn't be
  // prepared.
  return std::none_of(app->failedModules.begin(), app->failedModules.end(), [&](const Ref<Component>& failed) {
    const Object* at = module.object;
    while (at && failed && at != failed->object) at = at->Parent();
    return at && failed;
  });
}

void App::KeepSaved(Component* module, std::function<void()> save) {
  AppStatic::OnPreSave().Add(module, [module, save = std::move(save)] {
    if (MaySave(*module)) save();
  });
}

bool App::IsComposterOpenInP2() { return ComposterExtension::GetBoolFromIntComposter("isComposterOpenInP2"); }
void App::SetComposterOpenInP2(bool open) { ComposterExtension::SetIntFromBoolComposter("isComposterOpenInP2", open); }
bool App::IsWaterMunicipalityOpenInP2() {
  return WaterMunicipalityExtension::GetBoolFromIntWaterMunicipality("isWaterMunicipalityOpenInP2");
}
void App::SetWaterMunicipalityOpenInP2(bool open) {
  WaterMunicipalityExtension::SetIntFromBoolWaterMunicipality("isWaterMunicipalityOpenInP2", open);
}
bool App::IsUseCameraRange() { return GlobalExtension::GetBoolFromIntGlobal("isUseCameraRange"); }
void App::SetUseCameraRange(bool use) { GlobalExtension::SetIntFromBoolGlobal("isUseCameraRange", use); }

static std::string RunningVersion() { return GameVersionInfoManager::versionInfo().ToString(); }

void App::SetAsNewUser(bool isNew) {
  IsNewUser = isNew;
  if (isNew) {
    Preferences::Get().Set(game_upgrade_key, ToJson(RunningVersion()));
  } else if (IsFirstOpen()) {
    Preferences::Get().Set(game_upgrade_key, "old version");
  }
}

void App::CheckGameUpgradeStatus() {
  Preferences& preferences = Preferences::Get();
  const std::string before = preferences.GetText(game_upgrade_key, RunningVersion());
  IsGameUpgraded = before != RunningVersion();
  preferences.Set(game_upgrade_key, ToJson(RunningVersion()));
  if (!IsGameUpgraded) return;
  preferences.Set(game_upgrade_key_previous_version, ToJson(before));
  GameVersionInfo previous, current;
  GetPreviousBuildNumber(previous);
  GetCurrentBuildNumber(current);
  LogInfo("Game version upgraded: Previous {}, Current {}", previous.ToString(), current.ToString());
}

bool App::CheckGameUpgradeStatusOnly() {
  return !IsFirstOpen() && Preferences::Get().GetText(game_upgrade_key) != RunningVersion();
}

bool App::IsFirstOpen() { return !Preferences::Get().Has(game_upgrade_key); }

static bool ReadVersion(App::GameVersionInfo& info, const char* key, const char* who) {
  const std::string text = Preferences::Get().GetText(key, "##");
  const size_t dash = std::min(text.find('-'), text.size());
  info = {text.substr(0, dash)};
  std::erase(info.version, 'v');
  const char *build = text.c_str() + std::min(dash + 1, text.size()), *end = text.c_str() + text.size();
  const auto [stopped, failure] = std::from_chars(build, end, info.build);
  if (failure == std::errc() && stopped == end) return true;
  LogWarning("{} :: \"{}\" is no version", who, text);
  return false;
}

bool App::GetPreviousBuildNumber(GameVersionInfo& info) {
  return ReadVersion(info, game_upgrade_key_previous_version, "GetPreviousBuildNumber");
}
bool App::GetCurrentBuildNumber(GameVersionInfo& info) {
  return ReadVersion(info, game_upgrade_key, "GetCurrentBuildNumber");
}
