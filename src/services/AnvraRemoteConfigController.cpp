#include "services/AnvraRemoteConfigController.h"

#include "core/App.h"
#include "core/GameVersionInfoManager.h"
#include "core/ScriptableObjectProvider.h"
#include "engine/Format.h"
#include "platform/Analytics.h"
#include "platform/Publisher.h"
#include "platform/Shop.h"
#include "save/ScopeExtensions.h"
#include "services/CalculateRCSegmentationData.h"
#include "services/CommonDataModelForRemoteConfig.h"
#include "services/GA_Event_Wrapper.h"
#include "services/GeneralConfigManager.h"
#include "services/InternetCheckController.h"

static constexpr double RC_WAIT_TIMEOUT_SECONDS = 30;

// Notes when and with which version the player began. Who began before this was noted counts as one of version 1.0.0.
static void NoteInstallation() {
  CommonDataModelForRemoteConfig player;
  if (!player.data.installDate) player.data.installDate = ParseDate(Publisher::InstallDate());
  if (player.data.installVersion.empty())
    player.data.installVersion = App::IsFirstOpen() ? GameVersionInfoManager::versionInfo().version : "1.0.0";
  player.SaveData();
}

void AnvraRemoteConfigController::OnCreate() {
  Guard(this, "the date of the installation", NoteInstallation);
  Add<InternetCheckController>()->ContinueIfInternetIsConnectedOrDisplayPopup(
      [this] { Start(StartFetchingAndLoadingValues()); }, true);
}

Routine AnvraRemoteConfigController::StartFetchingAndLoadingValues() {
  co_await Refresh();
  onRemoteConfigReady.Raise();
}

static Answer<> Fetch() {
  try {
    const boost::json::value player = ToJson(CalculateRCSegmentationData::CalculateUserAttributes());
    LogInfo("user Attributes :: {}", WriteJson(player));
    LogInfo("The remote settings are those of: {}", RemoteValues::Environment());
    return RemoteValues::Fetch(player.get_object());
  } catch (const std::exception& problem) {
    LogError("AnvraRemoteConfigController: the remote settings can't be asked for: {}", problem.what());
    const Answer<> none;
    none.Give();
    return none;
  }
}

Routine AnvraRemoteConfigController::Refresh() {
  const double start = Time::Now(Clock::Real);
  const Answer<> answer = Fetch();
  const auto isOver = [&] { return answer.HasCome() || Time::Now(Clock::Real) - start >= RC_WAIT_TIMEOUT_SECONDS; };
  if (!isOver()) co_await Until(isOver);
  if (!answer.HasCome())
    LogError("AnvraRemoteConfigController: remote config callback timed out, continuing with cached config");
  UpdateRemoteData();
}

// Copies into the save what the game looks up there.
static void StorePreferences() {
  for (const char* key : {"support_url", "support_mail_config"}) {
    if (RemoteValues::Has(key)) {
      PersistentExtension::SetPersistentValue(key, RemoteValues::Json(key));
    } else {
      PersistentExtension::DeletePersistentKey(key);
    }
  }
  const int group = RemoteValues::Int("ab_test_group_for_GA", -1);
  LogInfo("ab_test_group_for_GA:{}", group);
  PersistentExtension::SetPersistentValue("ab_test_group_id_key_0987654321", group);
}

void AnvraRemoteConfigController::UpdateRemoteData() {
  static constexpr const char* check = "rc_override_check_key";
  if (!RemoteValues::Has(check)) Analytics::Design("rc_issue");
  LogInfo("[RemoteConfig] {} = {}", check, RemoteValues::Text(check, "Default Device Local Value"));
  ScriptableObjectProvider::ReleaseInstance();
  for (void (*load)() : {&Shop::LoadPrices, &AnalyticsEventConfig::Load, &GemsEventConfig::Load,
                         &GeneralConfigManager::Load, &StorePreferences})
    Guard(nullptr, "the remote settings", load);
}
