#pragma once

enum class TownBuildingType : int;

// Which of the game's own analytics events are wanted: the remote value "analytics_event_flags". Without it nothing
// that can be switched is sent.
struct AnalyticsEventConfig {
  static void Load();
  static bool IsEventEnabled(const std::string& name, bool otherwise = false);
  // The same for an event that each chapter switches for itself: "truck_count_tracking_event_enable_P3".
  static bool IsChapterEventEnabled(const std::string& name);
};

// Which events about gems are wanted, by what gems are spent for or come from: the remote value "gems_event_flags",
// such as {"Hire": {"TruckDeport": true}}.
struct GemsEventConfig {
  static void Load();
  static bool IsEventEnabled(const std::string& itemType, const std::string& itemId);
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
  // The same where a lesson leads to the building: also reports what the lesson shows, and its id in analytics.
  static void TriggeModuleReadyToUnlockEvent(std::string_view name, const char* what, const char* feature);
  static void TriggerModuleUnlockedEvent(std::string_view name, bool isForced);
  static void Trigger_MoonstoneCollectEvent();
  static void Trigger_MonumentUnlockEvent(const std::string& monument);
  // Gems were spent at this place, or an advert was watched.
  static void TriggerGemEvent(std::string_view key);
  static void TriggerRVEvent(std::string_view key);
  // "opened", and "closed" once it has paid.
  static void TriggerRVEventState(std::string_view state);
  static void TriggerInterstitialEvent(std::string_view key);
  static void TriggerInterstitialEvent();
  static void Trigger_MissionComplete(const std::string& missionId);
  // A mission was completed at once, for gems or an advert.
  static void Trigger_MissionSkipEvent(const std::string& missionId, bool isForGems);
  // How something in town stands at the end of a mission. Remote values say for each chapter whether it is sent.
  static void TrackMissionEnd(const std::string& missionId, const std::string& what, double value) {
    TrackMissionEnd(missionId, what, value, what);
  }
  static void TrackMissionEnd(const std::string& missionId, const std::string& what, double value,
                              const std::string& flag);
  // A real purchase, by the name of its offer.
  static void TriggerIapAnalyticsEvent(std::string offerName);
  // What came of a partner's card, at which moment, and what else there is to say.
  static void Trigger_DeduzuEvent(const std::string& event, const std::string& placement, const std::string& detail);
  // Sends only the first mission and each fifth one.
  static void Trigger_AppsFlyerEvent(int missions);

  // Where gems go, by the place where they are spent, and where they come from.
  struct GemsTracking {
    static void NewGemsSpentEvent(std::string_view place, int gems);
    static void NewGemEarnedEvent(int gems, const std::string& itemType, const std::string& itemId);
  };
};
