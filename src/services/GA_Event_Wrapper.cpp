#include "services/GA_Event_Wrapper.h"

#include "platform/Analytics.h"
#include "platform/RemoteValues.h"
#include "progression/PrestigeHandler.h"
#include "services/AnalyticsTimer.h"

bool AnalyticsEventConfig::IsEventEnabled(const std::string& name, bool otherwise) {
  static constexpr const char* key = "analytics_event_flags";
  if (!RemoteValues::Has(key)) return false;
  std::map<std::string, bool> flags;
  Guard(nullptr, key, [&] { FromJsonText(flags, RemoteValues::Json(key, "{}"), key); });
  const auto flag = flags.find(name);
  return flag == flags.end() ? !flags.empty() && otherwise : flag->second;
}

bool AnalyticsEventConfig::IsChapterEventEnabled(const std::string& name) {
  return IsEventEnabled(fmt::format("{}_P{}", name, PrestigeHandler::CurrentPrestigeLevel() + 1));
}

static std::string LowerCase(std::string text) {
  for (char& c : text) c = char(std::tolower(uint8_t(c)));
  return text;
}
static std::string Chapter() { return fmt::format("prestige_{}", PrestigeHandler::CurrentPrestigeLevel() + 1); }

void GA_Event_Wrapper::Trigger_FirstOpen() { Analytics::Design("first_open"); }
void GA_Event_Wrapper::Trigger_Prestige(std::string_view chapter, int minutes) {
  Analytics::Design(std::string(chapter), minutes);
}

static void ReportPile(const std::string& flag, const std::string& event) {
  if (AnalyticsEventConfig::IsEventEnabled(flag)) Analytics::Design(event, AnalyticsTimer::TotalMinutes());
}
void GA_Event_Wrapper::Trigger_TrashPileStart(TownBuildingType plot) {
  ReportPile("trash_pile_event_enabled", "trash_pile:start:" + LowerCase(EnumName(plot)));
}
void GA_Event_Wrapper::Trigger_TrashPileComplete(TownBuildingType plot) {
  ReportPile("trash_pile_event_enabled", "trash_pile:end:" + LowerCase(EnumName(plot)));
}
void GA_Event_Wrapper::Trigger_TrashPileComplete_Percentage(TownBuildingType plot, int percentage) {
  ReportPile("trash_pile_percentage_event_enabled",
             fmt::format("trash_pile_progress:{}:percentage_{}", LowerCase(EnumName(plot)), percentage));
}

void GA_Event_Wrapper::TriggeModuleReadyToUnlockEvent(std::string_view name) {
  if (!name.empty()) Analytics::Design(fmt::format("Ready2Unlock:{}", name));
}
void GA_Event_Wrapper::TriggerModuleUnlockedEvent(std::string_view name, bool isForced) {
  Analytics::Design(fmt::format("Unlocked:{}:{}", name, isForced ? "forced" : "cash"), AnalyticsTimer::TotalMinutes());
}

void GA_Event_Wrapper::Trigger_MoonstoneCollectEvent() {
  if (AnalyticsEventConfig::IsEventEnabled("moonstone_collect_event_enabled")) Analytics::Design("moonstone_collected");
}
void GA_Event_Wrapper::Trigger_MonumentUnlockEvent(const std::string& monument) {
  if (AnalyticsEventConfig::IsEventEnabled("monument_unlock_event_enabled"))
    Analytics::Design("monument_unlock:" + LowerCase(monument));
}

void GA_Event_Wrapper::TriggerGemEvent(std::string_view key) {
  if (AnalyticsEventConfig::IsEventEnabled("gem_controller_event_enabled"))
    Analytics::Design(fmt::format("ALL_GEMS:{}", key));
}
void GA_Event_Wrapper::TriggerRVEvent(std::string_view key) {
  Analytics::Design(fmt::format("{}:ALL_RVS:{}", Chapter(), key));
}
void GA_Event_Wrapper::TriggerInterstitialEvent(std::string_view key) {
  Analytics::Design(fmt::format("Ads_FS:{}", key));
}
void GA_Event_Wrapper::TriggerInterstitialEvent() {
  if (AnalyticsEventConfig::IsEventEnabled("interstitial_ads_event_enabled")) Analytics::Design("Ads_FS");
}

void GA_Event_Wrapper::Trigger_MissionComplete(const std::string& missionId) {
  Analytics::Design(fmt::format("{}:mission:{}", Chapter(), missionId), AnalyticsTimer::TotalMinutes());
}
void GA_Event_Wrapper::Trigger_AppsFlyerEvent(int missions) {
  if (missions != 1 && (missions <= 0 || missions % 5 != 0)) return;
  const std::string level = std::to_string(missions);
  for (const std::string& name : {std::string("af_level_achieved"), "af_level_achieved" + level})
    Attribution::Send(name, "af_level", level);
}
