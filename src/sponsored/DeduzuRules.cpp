/*
 * Decides whether a moment may lead to a card, and keeps the memory which that decision needs. The
 * rules work on a DeduzuState handed in by the caller and change it only in memory, so the caller
 * has to save it with DeduzuStore. Decide() asks and RecordShown() notes a card, which starts the
 * cooldowns for the next call. Times come in as seconds and are stored as ticks.
 */
#include "sponsored/DeduzuRules.h"

#include "engine/Format.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Time.h"

static constexpr size_t keptPacks = 300;

// Fields that don't apply are left out, going by their empty or negative defaults. For vip_order
// false is a real answer, so the placement decides instead.
boost::json::object DeduzuContext::ToParameters() const {
  boost::json::object all{{"placement", DeduzuId(placement)}, {"chapter", chapter}};
  if (!hub.empty()) all["hub"] = hub;
  if (!claimType.empty()) all["claim_type"] = claimType;
  if (placement == DeduzuPlacement::OrderCompletion) all["vip_order"] = vipOrder;
  if (missionNumber >= 0) all["mission_number"] = missionNumber;
  if (packNumber >= 0) all["pack_number"] = packNumber;
  if (!transition.empty()) all["transition"] = transition;
  if (!offerId.empty()) all["offer_id"] = offerId;
  return all;
}

std::string DeduzuContext::GaDetail() const {
  if (placement == DeduzuPlacement::OrderCompletion) return hub;
  if (placement == DeduzuPlacement::MissionCompletion) return fmt::format("ch{}", chapter);
  // Puts the chapters into words: "1_2" becomes "ch1_to_ch2".
  std::string detail = "ch";
  for (const char c : transition) detail += c == '_' ? "_to_ch" : std::string(1, c);
  return detail;
}

// --- What is remembered

DeduzuState DeduzuStore::Load() {
  DeduzuState state;
  const std::string text = Preferences::Get().GetText(KEY);
  // No text, or "null", means that nothing was saved yet and is no error. After a failed read the
  // state may be half filled, which is why a new one is returned below.
  if (text.empty() || text == "null" || FromJsonText(state, text, KEY)) return state;
  LogError("[Deduzu] saved state unreadable, starting fresh");
  return {};
}

void DeduzuStore::Save(DeduzuState& state) {
  std::vector<std::string>& packs = state.missionMilestonesDone;
  // Trims the caller's own state too, oldest packs first: of 305 the first 5 go. A pack dropped
  // here would count as unused again in TryUseMilestone().
  if (packs.size() > keptPacks) packs.erase(packs.begin(), packs.end() - keptPacks);
  Preferences::Get().Set(KEY, boost::json::string(ToJsonText(state)));
  if (!Preferences::Get().Flush()) LogError("[Deduzu] could not save state");
}

DeduzuState DeduzuStore::ResetAll() {
  DeduzuState state;
  Save(state);
  return state;
}

static constexpr const char* offsetKey = "deduzu_debug_clock_offset_hours";
double DeduzuClock::UtcNow() { return NowOverride.Get() ? NowOverride.Get()() : Time::Utc(); }
double DeduzuClock::DebugOffsetHours() { return Preferences::Get().GetNumber(offsetKey); }
void DeduzuClock::SetDebugOffsetHours(double hours) {
  Preferences::Get().Set(offsetKey, hours);
  Preferences::Get().Flush();
  // Asks the real clock on each call, so time runs on with the offset: 24 hours add 86400 seconds.
  NowOverride = std::function<double()>([hours] { return Time::Utc() + hours * 3600; });
}

// --- The rules

static double HoursSince(int64_t ticks, double now) { return (now - FromTicks(ticks)) / 3600; }

std::string DeduzuDecision::ToString() const {
  std::string text = EnumName(kind);
  if (!reason.empty()) text += " (" + reason + ")";
  if (kind == DeduzuDecisionKind::SkipCooldown) text += fmt::format(" {:.2f} h left", hoursLeft);
  return text;
}

void DeduzuRules::FixClockSetBack(DeduzuState& state, double now) {
  for (auto& [placement, ticks] : state.lastShownTicks) ticks = std::min(ticks, ToTicks(now));
  state.lastAnyShownTicks = std::min(state.lastAnyShownTicks, ToTicks(now));
}

DeduzuDecision DeduzuRules::Decide(const DeduzuContext& ctx, DeduzuState& state, const DeduzuSettings& settings,
                                   double now) {
  // Has to come before the cooldowns. A date 10 hours ahead would otherwise turn a cooldown of 24
  // hours into 34.
  FixClockSetBack(state, now);
  const auto ignore = [](const char* reason) { return DeduzuDecision{DeduzuDecisionKind::Ignore, reason}; };
  if (ctx.placement == DeduzuPlacement::PrestigeCompletion &&
      std::ranges::find(state.prestigeDone, ctx.transition) != state.prestigeDone.end())
    return ignore("transition_already_used");
  if (ctx.placement == DeduzuPlacement::OrderCompletion && !ctx.vipOrder && settings.only_vip_orders)
    return ignore("not_vip_order");
  // With the defaults of 10 and 2, a card may be asked for from 8 missions on but shown only from
  // 10. A minimum of 0 turns the rule off.
  const int threshold = settings.min_missions_done - (ctx.asking ? settings.ask_missions_before : 0);
  if (settings.min_missions_done >= 1 && ctx.missionNumber < threshold) return ignore("first_missions");
  return CheckCooldown(ctx.placement, state, settings, now);
}

// Checks the placement's own cooldown, then the interval between any two cards. The first with
// time left is reported, so the other may last longer. With 24 and 6 hours, a card of this
// placement 20 hours ago leaves 4; one of another placement 2 hours ago also leaves 4, as
// "interval".
DeduzuDecision DeduzuRules::CheckCooldown(DeduzuPlacement placement, const DeduzuState& state,
                                          const DeduzuSettings& settings, double now) {
  const auto own = state.lastShownTicks.find(DeduzuId(placement));
  if (own != state.lastShownTicks.end() && own->second > 0) {
    const double left = settings.CooldownHours(placement) - HoursSince(own->second, now);
    if (left > 0) return {DeduzuDecisionKind::SkipCooldown, "placement", left};
  }
  if (state.lastAnyShownTicks > 0) {
    const double left = settings.minimum_popup_interval_hours - HoursSince(state.lastAnyShownTicks, now);
    if (left > 0) return {DeduzuDecisionKind::SkipCooldown, "interval", left};
  }
  return {};
}

// Answers whether the name is new in the list.
static bool AddOnce(std::vector<std::string>& list, const std::string& name) {
  if (std::ranges::find(list, name) != list.end()) return false;
  list.push_back(name);
  return true;
}

void DeduzuRules::RecordShown(const DeduzuContext& ctx, DeduzuState& state, double now) {
  state.lastShownTicks[DeduzuId(ctx.placement)] = state.lastAnyShownTicks = ToTicks(now);
  // An empty transition isn't noted, as it would then block every later moment without one.
  if (ctx.placement == DeduzuPlacement::PrestigeCompletion && !ctx.transition.empty())
    AddOnce(state.prestigeDone, ctx.transition);
}

bool DeduzuRules::TryUseMilestone(DeduzuState& state, const std::string& key) {
  return AddOnce(state.missionMilestonesDone, key);
}
