/*
 * Turns loosely written remote values into settings, and ties each placement to its name, partner
 * id and settings through one table. Load() fetches the raw texts, Parse() reads them over the
 * defaults of DeduzuSettings, and Use() puts the result in place for Settings(). Parse() touches
 * nothing shared, so it can be called with any texts. Fields it doesn't read keep their defaults.
 */
#include "sponsored/DeduzuSettings.h"

#include <charconv>

#include "core/ScriptableObjectProvider.h"
#include "engine/Json.h"
#include "engine/Letters.h"
#include "engine/Log.h"
#include "engine/PerGame.h"
#include "platform/RemoteValues.h"

// What belongs to each placement.
struct PlacementRow {
  const char* id;
  std::string DeduzuConfig::*partnersId;
  DeduzuPlacementSettings DeduzuSettings::*settings;
};
// RowOf() takes the enum's value as the index, so the rows must stand in the order of
// DeduzuPlacement. The assertion below checks their number, not their order.
static constexpr PlacementRow placements[] = {
    {"prestige_completion", &DeduzuConfig::androidPrestigePlacementId, &DeduzuSettings::prestige_completion},
    {"order_completion", &DeduzuConfig::androidOrderPlacementId, &DeduzuSettings::order_completion},
    {"mission_completion", &DeduzuConfig::androidMissionPlacementId, &DeduzuSettings::mission_completion}};
static_assert(std::size(placements) == EnumCount(DeduzuPlacement()));
static const PlacementRow& RowOf(DeduzuPlacement placement) { return placements[size_t(placement)]; }

const char* DeduzuId(DeduzuPlacement placement) { return RowOf(placement).id; }

const DeduzuConfig& DeduzuConfig::Get() { return ScriptableObjectProvider::Get<DeduzuConfig>("DeduzuConfig"); }

const std::string& DeduzuConfig::PlacementId(DeduzuPlacement placement) const {
  return this->*RowOf(placement).partnersId;
}

const DeduzuPlacementSettings& DeduzuSettings::For(DeduzuPlacement placement) const {
  return this->*RowOf(placement).settings;
}

double DeduzuSettings::CooldownHours(DeduzuPlacement placement) const {
  const double own = For(placement).cooldown_hours;
  // 0 is a value of its own and means no cooldown for this placement; only a negative number falls
  // back to the common one.
  return own >= 0 ? own : placement_cooldown_hours;
}

// --- What people write into remote values

// The text without the spaces and quotes around it.
static std::string Bare(const std::string& text) { return Trim(Trim(text), "\""); }

// The name must be given in lower case, since only the keys of the JSON are converted. Of keys
// that differ just in case, the first wins.
static const boost::json::value* FindInAnyCase(const boost::json::value& json, const std::string& name) {
  if (!json.is_object()) return nullptr;
  for (const auto& member : json.get_object()) {
    if (LowerCase(std::string(member.key())) == name) return &member.value();
  }
  return nullptr;
}

static std::optional<bool> TryParseBool(const std::string& raw) {
  const std::string text = LowerCase(Bare(raw));
  if (text == "true" || text == "1") return true;
  if (text == "false" || text == "0") return false;
  boost::system::error_code broken;
  const boost::json::value json = boost::json::parse(raw, broken);
  const boost::json::value* const member = broken ? nullptr : FindInAnyCase(json, "enable");
  // Lets the switch be wrapped in an object: {"Enable": "True"} yields the text "True" with its
  // quotes, which the next call strips and reads as true. Each call goes one level deeper, so this
  // ends.
  return member ? TryParseBool(WriteJson(*member)) : std::nullopt;
}

static std::optional<double> TryParseFloat(const std::string& raw) {
  std::string text = Bare(raw);
  // A decimal comma is accepted, so "1,5" is 1.5, but "1,000" is 1 and not a thousand.
  std::ranges::replace(text, ',', '.');
  if (text.starts_with('+')) text.erase(0, 1);
  double number = 0;
  const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be used up, so "24h" is refused rather than read as 24. from_chars also
  // accepts "inf" and "nan", which would upset the cooldowns.
  const bool isNumber = problem == std::errc() && end == text.data() + text.size() && std::isfinite(number);
  return isNumber ? std::optional(number) : std::nullopt;
}

static void ReadPlacements(DeduzuSettings& settings, const std::string& text) {
  boost::json::value json;
  if (!TryParseJson(json, text, "deduzu_config_v2"))
    return LogError("[Deduzu] deduzu_config_v2 is not valid JSON, all placements stay on");
  for (const PlacementRow& placement : placements) {
    const boost::json::value* const one = FindInAnyCase(json, placement.id);
    const boost::json::value* const enable = one ? FindInAnyCase(*one, "enable") : nullptr;
    // Written back to text so that true, "true" and 1 go through the same reader. A placement that
    // is missing or unreadable stays on.
    if (enable) (settings.*placement.settings).enable = TryParseBool(WriteJson(*enable)).value_or(true);
  }
}

DeduzuSettings DeduzuRemoteConfig::Parse(const Raw& enable, const Raw& cooldownHours, const Raw& intervalHours,
                                         const Raw& minMissionsDone, const Raw& configJson) {
  DeduzuSettings settings;
  if (configJson && !Bare(*configJson).empty()) ReadPlacements(settings, *configJson);
  // Unlike the placements, the main switch is off when its value is missing or makes no sense.
  settings.enable = enable && TryParseBool(*enable).value_or(false);
  // Missing or unreadable numbers give the default, while negative ones become 0: "-5" hours means
  // no cooldown, not 24 hours.
  const auto read = [](const Raw& raw, double otherwise) {
    return std::max(0.0, (raw ? TryParseFloat(*raw) : std::nullopt).value_or(otherwise));
  };
  settings.placement_cooldown_hours = read(cooldownHours, settings.placement_cooldown_hours);
  settings.minimum_popup_interval_hours = read(intervalHours, settings.minimum_popup_interval_hours);
  // Half numbers are rounded to the next even one.
  settings.min_missions_done = int(std::min(1e9, std::nearbyint(read(minMissionsDone, settings.min_missions_done))));
  return settings;
}

// --- The settings of the running game

namespace {
struct Loaded {
  DeduzuSettings settings;
  bool isLoaded = false;
};
}  // namespace
static PerGame<Loaded> current;

const DeduzuSettings& DeduzuRemoteConfig::Settings() { return current->settings; }
bool DeduzuRemoteConfig::IsLoaded() { return current->isLoaded; }
// Assigns over the existing object, so a reference got from Settings() shows the new values
// afterwards.
void DeduzuRemoteConfig::Use(DeduzuSettings settings) { *current = {std::move(settings), true}; }

void DeduzuRemoteConfig::Load() {
  // Keeps a value that is absent apart from one that is empty. The texts come as JSON and may
  // carry quotes, which the readers strip.
  const auto raw = [](const char* key) { return RemoteValues::Has(key) ? Raw(RemoteValues::Json(key)) : Raw(); };
  Use(Parse(raw("deduzu_enable"), raw("deduzu_placement_cooldown_hours"), raw("deduzu_minimum_popup_interval_hours"),
            raw("deduzu_min_missions_done"), raw("deduzu_config_v2")));
  LogInfo("[Deduzu] Remote Config: {}", ToJsonText(Settings()));
}
