#pragma once

#include "engine/Enum.h"
#include "engine/Record.h"

// The moments at which the partner Deduzu may show a card.
ENUM(DeduzuPlacement, PrestigeCompletion, OrderCompletion, MissionCompletion)
// The placement's name in saves, settings and analytics: "order_completion".
const char* DeduzuId(DeduzuPlacement placement);

// What this build knows of the partner: content/tuning/DeduzuConfig.json. As long as there are no addresses and no ids
// for its placements, nobody is asked anything.
struct DeduzuConfig {
  bool deduzuEnabled = true;
  // True for the address that answers with offers for trying out.
  bool useSandbox = false;
  std::string androidOrderPlacementId, androidMissionPlacementId, androidPrestigePlacementId;
  // Addresses that begin with https and have no path.
  std::string liveBaseUrl, sandboxBaseUrl;
  // Answers with the address under which this computer is seen.
  std::string ipLookupUrl;
  // x1 is 150 by 75 pixels, x2 300 by 150, x3 600 by 300, x4 1200 by 600.
  std::string imageSize = "x3";
  FIELDS(deduzuEnabled, useSandbox, androidOrderPlacementId, androidMissionPlacementId, androidPrestigePlacementId,
         liveBaseUrl, sandboxBaseUrl, ipLookupUrl, imageSize)

  static const DeduzuConfig& Get();
  const std::string& PlacementId(DeduzuPlacement placement) const;
};

struct DeduzuPlacementSettings {
  bool enable = true;
  // Below 0 the cooldown for all placements counts.
  double cooldown_hours = -1;
  FIELDS(enable, cooldown_hours)
};

// What remote values can set.
struct DeduzuSettings {
  bool enable = false;
  double placement_cooldown_hours = 24, minimum_popup_interval_hours = 6;
  bool use_sandbox = false;
  float request_timeout_seconds = 6;
  // The player has to complete so many missions before the first card. It may be asked for a few missions earlier.
  int min_missions_done = 10, ask_missions_before = 2;
  // For how long a moment waits for its card, and for how long no card comes after an advert.
  float order_wait_seconds = 10, after_ad_seconds = 1;
  double offer_max_age_minutes = 30;
  bool only_vip_orders = true;
  DeduzuPlacementSettings prestige_completion, order_completion, mission_completion;
  FIELDS(enable, placement_cooldown_hours, minimum_popup_interval_hours, use_sandbox, request_timeout_seconds,
         min_missions_done, ask_missions_before, order_wait_seconds, after_ad_seconds, offer_max_age_minutes,
         only_vip_orders, prestige_completion, order_completion, mission_completion)

  const DeduzuPlacementSettings& For(DeduzuPlacement placement) const;
  double CooldownHours(DeduzuPlacement placement) const;
};

// The settings as the remote values have them; off until they were read.
struct DeduzuRemoteConfig {
  static const DeduzuSettings& Settings();
  static bool IsLoaded();
  static void Load();
  // Replaces the settings: for tests and developers.
  static void Use(DeduzuSettings settings);

  using Raw = std::optional<std::string>;
  // Reads the texts of the remote values, each of which may be missing. What makes no sense changes nothing.
  static DeduzuSettings Parse(const Raw& enable, const Raw& cooldownHours, const Raw& intervalHours,
                              const Raw& minMissionsDone, const Raw& configJson);
};
