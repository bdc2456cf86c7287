#pragma once

#include "engine/PerGame.h"
#include "sponsored/DeduzuSettings.h"

// One moment at which the partner's card might come.
struct DeduzuContext {
  DeduzuPlacement placement = DeduzuPlacement::PrestigeCompletion;
  // From 1.
  int chapter = 0;
  // Of an order: where it was, how it was claimed ("rv", "gems", "normal"), and whether it was the VIP's.
  std::string hub, claimType;
  bool vipOrder = false;
  // How many missions were done so far.
  int missionNumber = -1;
  // True while the card is only asked for ahead of its moment.
  bool asking = false;
  // From 1.
  int packNumber = -1;
  // At the end of a chapter: the numbers of that chapter and the next, "1_2".
  std::string transition;
  std::string offerId;

  // One key names one moment, its request and its chest.
  std::string PackKey() const { return fmt::format("c{}_p{}", chapter, packNumber); }
  std::string Key() const {
    return placement == DeduzuPlacement::OrderCompletion ? "order:" + hub : "pack:" + PackKey();
  }
  // As analytics hear of it.
  boost::json::object ToParameters() const;
  std::string GaDetail() const;
};

// What is remembered of the cards that were shown. It belongs to this machine.
struct DeduzuState {
  // In steps of 100 ns since the year 1; 0 for never.
  std::map<std::string, int64_t> lastShownTicks;
  int64_t lastAnyShownTicks = 0;
  std::vector<std::string> prestigeDone, missionMilestonesDone;
  std::map<std::string, bool> hubVipAccepted;
  std::string appUserId;
  FIELDS(lastShownTicks, lastAnyShownTicks, prestigeDone, missionMilestonesDone, hubVipAccepted, appUserId)
};

struct DeduzuStore {
  static constexpr const char* KEY = "deduzu_state_v1";
  // Begins with an empty state when the stored text can't be read.
  static DeduzuState Load();
  static void Save(DeduzuState& state);
  static DeduzuState ResetAll();
};

// What the cards go by: the device's clock, unless developers say otherwise.
struct DeduzuClock {
  static inline PerGame<std::function<double()>> NowOverride;
  static double UtcNow();
  // How far developers have moved the clock on. It is forgotten when the game ends.
  static double DebugOffsetHours();
  static void SetDebugOffsetHours(double hours);
};

ENUM(DeduzuDecisionKind, Ignore, SkipCooldown, Request)
struct DeduzuDecision {
  DeduzuDecisionKind kind = DeduzuDecisionKind::Request;
  // The rule that refused.
  std::string reason;
  double hoursLeft = 0;
  std::string ToString() const;
};

// Whether a moment may lead to a card. Times are seconds since 1970.
struct DeduzuRules {
  static DeduzuDecision Decide(const DeduzuContext& ctx, DeduzuState& state, const DeduzuSettings& settings,
                               double now);
  static DeduzuDecision CheckCooldown(DeduzuPlacement placement, const DeduzuState& state,
                                      const DeduzuSettings& settings, double now);
  static void RecordShown(const DeduzuContext& ctx, DeduzuState& state, double now);
  // Each mission pack has one chance to bring a card: uses it up, and returns whether it was still there.
  static bool TryUseMilestone(DeduzuState& state, const std::string& key);
  // Corrects dates that lie in the future, so that a player who turned the calendar back waits no longer than a whole
  // cooldown.
  static void FixClockSetBack(DeduzuState& state, double now);
};
