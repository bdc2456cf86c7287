#pragma once

#include "names/TownTypes.h"
#include "platform/Analytics.h"
#include "platform/RemoteValues.h"

// Moments of play that go to the game's own analytics. Those that say nothing so far keep quiet.
struct GA_Event_Wrapper {
  static void Trigger_FirstOpen() { Analytics::Design("first_open"); }
  // A chapter began, after so many minutes of play.
  static void Trigger_Prestige(std::string_view chapter, int minutes) {
    Analytics::Design(std::string(chapter), minutes);
  }
  // A trash pile: its first load, a part of it in percent, all of it.
  static void Trigger_TrashPileStart(TownBuildingType /*plot*/) {}
  static void Trigger_TrashPileComplete_Percentage(TownBuildingType /*plot*/, int /*percentage*/) {}
  static void Trigger_TrashPileComplete(TownBuildingType /*plot*/) {}
  // A building can be unlocked; it was unlocked, for its price or by a tutorial.
  static void TriggeModuleReadyToUnlockEvent(std::string_view /*name*/) {}
  static void TriggerModuleUnlockedEvent(std::string_view /*name*/, bool /*isForced*/) {}
  // Gems were spent at this place, or an advert was watched.
  static void TriggerGemEvent(std::string_view /*key*/) {}
  static void TriggerRVEvent(std::string_view /*key*/) {}
  static void TriggerInterstitialEvent(std::string_view /*key*/) {}
  static void TriggerInterstitialEvent() {
    if (RemoteValues::Flag("interstitial_ads_event_enabled")) Analytics::Design("Ads_FS");
  }
};
