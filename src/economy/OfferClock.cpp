#include "economy/OfferClock.h"

#include "engine/Time.h"
#include "save/AppStatic.h"

static constexpr const char* offsetKey = "GenericOffer.DebugOffset";
static constexpr double day = 24 * 3600;

double OfferClock::Now() { return Time::Utc() + DebugOffset(); }
bool OfferClock::IsOver(double since, double seconds) {
  const double now = Now();
  return seconds != never && (now < since || now >= since + seconds);
}
double OfferClock::Today() { return std::floor(Now() / day) * day; }

// Reads "-2.03:00:00.5" as days, hours, minutes and seconds. A text that is no span of time counts as 0.
double OfferClock::DebugOffset() {
  std::string text = AppStatic::PersistentPrefsWrapper::GetString(offsetKey);
  if (text.empty()) return 0;
  const double sign = text[0] == '-' ? -1 : 1;
  if (sign < 0) text.erase(0, 1);
  const size_t dot = text.find('.'), colon = text.find(':');
  const bool hasDays = dot < colon;
  int days = 0, hours = 0, minutes = 0;
  double seconds = 0;
  if (hasDays && std::sscanf(text.c_str(), "%d.", &days) != 1) return 0;
  const std::string clock = hasDays ? text.substr(dot + 1) : text;
  if (std::sscanf(clock.c_str(), "%2d:%2d:%lf", &hours, &minutes, &seconds) != 3) return 0;
  return sign * (days * day + hours * 3600 + minutes * 60 + seconds);
}

void OfferClock::SetDebugOffset(double seconds) {
  const int64_t ticks = std::llround(std::abs(seconds) * 1e7), whole = ticks / 10000000;
  std::string text = seconds < 0 ? "-" : "";
  if (whole >= 86400) text += fmt::format("{}.", whole / 86400);
  text += fmt::format("{:02}:{:02}:{:02}", whole / 3600 % 24, whole / 60 % 60, whole % 60);
  if (ticks % 10000000) text += fmt::format(".{:07}", ticks % 10000000);
  AppStatic::PersistentPrefsWrapper::SetString(offsetKey, text);
}
