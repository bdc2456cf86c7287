/*
 * Builds colon-separated event names from moments of play and passes them to analytics, some with
 * the minutes played as their value. Many events first ask a remote flag map, which the two Load
 * methods fill; until then those events stay silent, while the others go out without a flag. Flags
 * and mission events count chapters from 1, one more than the prestige level. Gem spending takes
 * its own path: a place is looked up in a table, and the type and id found there are both the
 * switch and the event's labels.
 */
#include "services/GA_Event_Wrapper.h"

#include "core/GameChapter.h"
#include "engine/Letters.h"
#include "engine/Log.h"
#include "engine/PerGame.h"
#include "names/TownBuildingType.h"
#include "platform/Analytics.h"
#include "platform/RemoteValues.h"
#include "services/AnalyticsTimer.h"
#include "services/PromotionView.h"

// Event name to switch. An empty map counts as not loaded, see IsEventEnabled.
static PerGame<std::map<std::string, bool>> eventFlags;
static PerGame<std::map<std::string, std::map<std::string, bool>>> gemFlags;

template <class Flags>
static void LoadFlags(Flags& flags, const char* key) {
  // Emptied first, so that flags of an earlier load don't outlive a key that has since gone from
  // the remote values.
  flags.clear();
  if (!RemoteValues::Has(key)) LogInfo("Remote config key '{}' not found. Using default empty flags.", key);
  RemoteValues::Read(flags, key);
}

void AnalyticsEventConfig::Load() { LoadFlags(eventFlags.Get(), "analytics_event_flags"); }

bool AnalyticsEventConfig::IsEventEnabled(const std::string& name, bool otherwise) {
  const auto flag = eventFlags->find(name);
  // A listed event follows its flag. An unlisted one follows otherwise, but only if some flags
  // were loaded: with an empty map the answer is false even when otherwise is true.
  return flag == eventFlags->end() ? !eventFlags->empty() && otherwise : flag->second;
}

bool AnalyticsEventConfig::IsChapterEventEnabled(const std::string& name) {
  // At prestige level 2 the name x is looked up as x_P3. No fallback is passed, so a chapter that
  // isn't listed is off.
  return IsEventEnabled(fmt::format("{}_P{}", name, GameChapter::CurrentPrestigeLevel() + 1));
}

void GemsEventConfig::Load() { LoadFlags(gemFlags.Get(), "gems_event_flags"); }

bool GemsEventConfig::IsEventEnabled(const std::string& itemType, const std::string& itemId) {
  const auto type = gemFlags->find(itemType);
  // The id is checked before at, which would throw for an unknown one; an unlisted type or id is
  // off.
  return type != gemFlags->end() && type->second.contains(itemId) && type->second.at(itemId);
}

static std::string Chapter() { return fmt::format("prestige_{}", GameChapter::CurrentPrestigeLevel() + 1); }

void GA_Event_Wrapper::Trigger_FirstOpen() { Analytics::Design("first_open"); }
void GA_Event_Wrapper::Trigger_Prestige(std::string_view chapter, int minutes) {
  Analytics::Design(std::string(chapter), minutes);
}

static void ReportPile(const std::string& flag, const std::string& event) {
  // Flag and event are separate arguments because the start and end of a pile share one switch,
  // while its percentage has another.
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
  // An empty name would give an event with nothing after the colon, so it is dropped.
  if (!name.empty()) Analytics::Design(fmt::format("Ready2Unlock:{}", name));
}
void GA_Event_Wrapper::TriggeModuleReadyToUnlockEvent(std::string_view name, const char* what, const char* feature) {
  TriggeModuleReadyToUnlockEvent(name);
  // Goes out even if the name is empty and the call above sent nothing.
  SendUnlockEvent("impression", TriggeredBy::direct_map_feature, what, 1, feature);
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
  if (!key.empty() && AnalyticsEventConfig::IsEventEnabled("gem_controller_event_enabled"))
    Analytics::Design(fmt::format("ALL_GEMS:{}", key));
}
void GA_Event_Wrapper::TriggerRVEvent(std::string_view key) {
  // At prestige level 0 the key x gives prestige_1:ALL_RVS:x. No flag is asked here.
  Analytics::Design(fmt::format("{}:ALL_RVS:{}", Chapter(), key));
}
void GA_Event_Wrapper::TriggerRVEventState(std::string_view state) {
  Analytics::Design(fmt::format("rv_states:{}", state));
}
void GA_Event_Wrapper::TriggerInterstitialEvent(std::string_view key) {
  Analytics::Design(fmt::format("Ads_FS:{}", key));
}
void GA_Event_Wrapper::TriggerInterstitialEvent() {
  // Unlike the overload with a key, this one needs its flag.
  if (AnalyticsEventConfig::IsEventEnabled("interstitial_ads_event_enabled")) Analytics::Design("Ads_FS");
}

void GA_Event_Wrapper::Trigger_MissionComplete(const std::string& missionId) {
  Analytics::Design(fmt::format("{}:mission:{}", Chapter(), missionId), AnalyticsTimer::TotalMinutes());
}
void GA_Event_Wrapper::Trigger_MissionSkipEvent(const std::string& missionId, bool isForGems) {
  const char* const way = isForGems ? "gem" : "rv";
  // The flag says gem where the event says gems: in the first chapter
  // mission_skip_using_gem_event_enabled_P1 switches mission_prestige_1:7:skip_using_gems for
  // mission 7. Keep both spellings, as the flag must match its name in the remote values.
  if (AnalyticsEventConfig::IsChapterEventEnabled(fmt::format("mission_skip_using_{}_event_enabled", way)))
    Analytics::Design(fmt::format("mission_{}:{}:skip_using_{}", Chapter(), missionId, isForGems ? "gems" : "rv"));
}
void GA_Event_Wrapper::TrackMissionEnd(const std::string& missionId, const std::string& what, double value,
                                       const std::string& flag) {
  // The suffix and then the chapter are added to the flag, so callers pass the bare name. With a
  // flag that differs from what, several measurements can share one switch.
  if (AnalyticsEventConfig::IsChapterEventEnabled(flag + "_tracking_event_enable"))
    Analytics::Design(fmt::format("mission_{}:{}:{}", Chapter(), missionId, what), value);
}
void GA_Event_Wrapper::TriggerIapAnalyticsEvent(std::string offerName) {
  // The name a.b.c becomes a_b_c. The string was taken by value, so the caller's own stays as it
  // is.
  std::ranges::replace(offerName, '.', '_');
  if (!offerName.empty()) Analytics::Design("Store:iap_placement:" + offerName);
}

// One part of an event's name. A colon would begin the next one, so all but letters, digits and a few marks becomes _.
static std::string Part(std::string value) {
  // An empty part would leave nothing between two colons.
  if (value.empty()) return "none";
  // "Big Offer:1" becomes "big_offer_1". The casts to uint8_t matter: isalnum and tolower are
  // undefined for negative chars, which bytes beyond ASCII can be.
  for (char& c : value) c = std::isalnum(uint8_t(c)) || std::strchr("_-.", c) ? char(std::tolower(uint8_t(c))) : '_';
  return value.substr(0, 64);
}
void GA_Event_Wrapper::Trigger_DeduzuEvent(const std::string& event, const std::string& placement,
                                           const std::string& detail) {
  // Once some flags are loaded, this event is on unless its own flag turns it off.
  if (AnalyticsEventConfig::IsEventEnabled("deduzu_event_enabled", true))
    Analytics::Design(fmt::format("Deduzu:{}:{}:{}", Part(event), Part(placement), Part(detail)));
}

void GA_Event_Wrapper::Trigger_AppsFlyerEvent(int missions) {
  // 1, 5, 10 and 15 pass; 3 and 7 don't. Zero needs its own test because 0 % 5 is 0, too.
  if (missions != 1 && (missions <= 0 || missions % 5 != 0)) return;
  const std::string level = std::to_string(missions);
  // For 5 missions this sends af_level_achieved and af_level_achieved5, both with af_level 5.
  for (const std::string& name : {std::string("af_level_achieved"), "af_level_achieved" + level})
    Attribution::Send(name, "af_level", level);
}

// --- Gems

// What analytics call the places where gems are spent. The last line stands for all others, such as offers.
static constexpr struct {
  // Matched against the beginning of the place's name, case included, and the first matching row
  // wins. So a longer name must stand above a shorter one that it starts with, and new rows go
  // above the last.
  std::string_view place;
  const char *type, *id;
} gemPlaces[] = {{"Gem_Hiretruck", "Hire", "TruckDeport"},
                 {"Gem_Hire_garbodrone", "Hire", "TruckDeport"},
                 {"Gem_Hire_chubbychopper", "Hire", "TruckDeport"},
                 {"Gem_Hire_scrapbotdrone", "Hire", "Municipality"},
                 {"Gem_Hire_wastechopper", "Hire", "Municipality"},
                 {"Gem_Add_Incintruck", "Hire", "Incinerator"},
                 {"Gem_Incin_Truckcap", "Upgrade", "Incinerator"},
                 {"Gem_Add_SeparTruck", "Hire", "Separation"},
                 {"Gem_dumpexpand", "Expand", "Dumpyard"},
                 {"Gem_Powexpand", "Expand", "PowerPlant"},
                 {"Gem_MissionComplete", "Missions", "SkipTask"},
                 {"Gem_MissionTimerSkip", "Missions", "SkipWait"},
                 {"Gem_Missionclaim", "Missions", "Claim"},
                 {"Gem_newordertrash", "TrashHub", "SkipWait"},
                 {"Gem_Viporder", "TrashHub", "Vip"},
                 {"Gem_trashhuborderclaim", "TrashHub", "Claim"},
                 {"Gem_trashhub2orderclaim", "TrashHub", "Claim"},
                 {"Gem_skipwaitfarmhub", "FarmHub", "SkipWait"},
                 {"Gem_farmHubOrderVip", "FarmHub", "Vip"},
                 {"Gem_farmHubOrderClaim", "FarmHub", "Claim"},
                 {"Gem_skipwaitFarmMarket", "FarmHub", "SkipWait"},
                 {"Gem_farmMarketOrderVip", "FarmHub", "Vip"},
                 {"Gem_farmMarketOrderClaim", "FarmHub", "Claim"},
                 {"Gem_newordernewtown", "NewTownHub", "SkipWait"},
                 {"Gem_newtownViporder", "NewTownHub", "Vip"},
                 {"Gem_newtownorder2x", "NewTownHub", "Claim"},
                 {"Gem_Timetravel", "Store", "Offers"},
                 {"", "UI", "Offers"}};

void GA_Event_Wrapper::GemsTracking::NewGemsSpentEvent(std::string_view place, int gems) {
  // The last row takes whatever the others leave, so the search always ends on a row and can be
  // dereferenced without a check. Gem_Missionclaim, say, gives Missions and Claim, and is sent
  // only if the gem flags hold {"Missions": {"Claim": true}}.
  const auto& [name, type, id] =
      *std::ranges::find_if(gemPlaces, [&](const auto& one) { return place.starts_with(one.place); });
  if (GemsEventConfig::IsEventEnabled(type, id)) Analytics::Spent("Gems", gems, type, id);
}

void GA_Event_Wrapper::GemsTracking::NewGemEarnedEvent(int gems, const std::string& itemType,
                                                       const std::string& itemId) {
  // No table here: the caller's type and id are used as they are, against the same flags as
  // spending.
  if (GemsEventConfig::IsEventEnabled(itemType, itemId)) Analytics::Earned("Gems", gems, itemType, itemId);
}
