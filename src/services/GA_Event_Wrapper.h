#pragma once

#include "names/TownTypes.h"

// Which of the game's own analytics events are wanted: the remote values "analytics_event_flags" and
// "gems_event_flags". Without them nothing that can be switched is sent.
struct AnalyticsEventConfig {
  static bool IsEventEnabled(const std::string& name, bool otherwise = false);
  // The same for the chapter that is played: "truck_count_tracking_event_enable_P3".
  static bool IsChapterEventEnabled(const std::string& name);
};

// Moments of play that go to the game's own analytics.
struct GA_Event_Wrapper {
  static void Trigger_FirstOpen();
  // A chapter began, after so many minutes of play.
  static void Trigger_Prestige(std::string_view chapter, int minutes);
  // A trash pile: its first load, a part of it in percent, all of it.
  static void Trigger_TrashPileStart(TownBuildingType plot);
  static void Trigger_TrashPileComplete_Percentage(TownBuildingType plot, int percentage);
  static void Trigger_TrashPileComplete(TownBuildingType plot);
  // A building can be unlocked; it was unlocked, for its price or by a tutorial.
  static void TriggeModuleReadyToUnlockEvent(std::string_view name);
  static void TriggerModuleUnlockedEvent(std::string_view name, bool isForced);
  static void Trigger_MoonstoneCollectEvent();
  static void Trigger_MonumentUnlockEvent(const std::string& monument);
  // Gems were spent at this place, or an advert was watched.
  static void TriggerGemEvent(std::string_view key);
  static void TriggerRVEvent(std::string_view key);
  static void TriggerInterstitialEvent(std::string_view key);
  static void TriggerInterstitialEvent();
  static void Trigger_MissionComplete(const std::string& missionId);
  // Only the first and each fifth of all.
  static void Trigger_AppsFlyerEvent(int missions);
};
