#include "core/TimeSpans.h"

#include "engine/Texts.h"

// A stretch of time in days, hours, minutes and seconds. If the stretch is below 0, so are all of them.
struct TimeParts {
  explicit TimeParts(double seconds) : all(int64_t(seconds)) {}
  int64_t all;
  int64_t days = all / 86400, hours = all / 3600 % 24, minutes = all / 60 % 60, seconds = all % 60;
};

std::string TimeSpans::TimeSpanFormat_DHMS(double seconds) {
  const TimeParts t(seconds);
  return fmt::format("{} days, {} hours, {} minutes, {} seconds", t.days, t.hours, t.minutes, t.seconds);
}

std::string TimeSpans::TimeSpanFormat_DH(double seconds) {
  const TimeParts t(seconds);
  return fmt::format("{}d, {}h", t.days, t.hours);
}

std::string TimeSpans::TimeSpanFormat_dhms(double seconds) {
  const TimeParts t(seconds);
  return fmt::format("{}d, {}h, {}m, {}s", t.days, t.hours, t.minutes, t.seconds);
}

std::string TimeSpans::TimeSpanFormat_DH_Auto(double seconds) {
  const TimeParts t(seconds);
  if (t.days >= 1) return Tr("common", "days_hours", t.days, t.hours);
  if (t.hours >= 1) return Tr("common", "hours_minutes", t.hours, t.minutes);
  return Tr("common", "minutes_seconds", t.minutes, t.seconds);
}

std::string TimeSpans::TimeSpanFormat_dhms_Auto(double seconds) {
  const TimeParts t(seconds);
  if (t.days >= 1) return TimeSpanFormat_dhms(seconds);
  if (t.hours >= 1) return fmt::format("{}h, {}m, {}s", t.hours, t.minutes, t.seconds);
  return fmt::format("{}m, {}s", t.minutes, t.seconds);
}

std::string TimeSpans::TimeSpanFormat_dhms_Auto_DigitalClock(double seconds) {
  const TimeParts t(seconds);
  const auto part = [](int64_t value) { return fmt::format("{}{:02}", value < 0 ? "-" : "", std::abs(value)); };
  return Tr("common", "days_hours_minutes", part(t.days), part(t.hours), part(t.minutes));
}
