#include "core/GameUtility.h"

#include "engine/Format.h"

// A stretch of time in its parts; all bear its sign.
struct TimeParts {
  explicit TimeParts(double seconds) : all(int64_t(seconds)) {}
  int64_t all;
  int64_t days = all / 86400, hours = all / 3600 % 24, minutes = all / 60 % 60, seconds = all % 60;
};

std::string GameUtility::TimeSpanFormat_DHMS(double seconds) {
  const TimeParts t(seconds);
  return fmt::format("{} days, {} hours, {} minutes, {} seconds", t.days, t.hours, t.minutes, t.seconds);
}

std::string GameUtility::TimeSpanFormat_DH(double seconds) {
  const TimeParts t(seconds);
  return fmt::format("{}d, {}h", t.days, t.hours);
}

std::string GameUtility::TimeSpanFormat_dhms(double seconds) {
  const TimeParts t(seconds);
  return fmt::format("{}d, {}h, {}m, {}s", t.days, t.hours, t.minutes, t.seconds);
}

std::string GameUtility::TimeSpanFormat_DH_Auto(double seconds) {
  const TimeParts t(seconds);
  if (t.days >= 1) return fmt::format("{}d {}h", t.days, t.hours);
  if (t.hours >= 1) return fmt::format("{}h {}m", t.hours, t.minutes);
  return fmt::format("{}m {}s", t.minutes, t.seconds);
}

std::string GameUtility::TimeSpanFormat_dhms_Auto(double seconds) {
  const TimeParts t(seconds);
  if (t.days >= 1) return TimeSpanFormat_dhms(seconds);
  if (t.hours >= 1) return fmt::format("{}h, {}m, {}s", t.hours, t.minutes, t.seconds);
  return fmt::format("{}m, {}s", t.minutes, t.seconds);
}

std::string GameUtility::TimeSpanFormat_dhms_Auto_DigitalClock(double seconds) {
  const TimeParts t(seconds);
  return fmt::format("{:02}d:{:02}h:{:02}m", t.days, t.hours, t.minutes);
}

// The number of a day in the player's own calendar.
static int LocalDay(double utc) {
  const time_t time = time_t(std::floor(utc));
  tm local{};
  localtime_r(&time, &local);
  const std::chrono::year_month_day date{std::chrono::year(local.tm_year + 1900),
                                         std::chrono::month(unsigned(local.tm_mon + 1)),
                                         std::chrono::day(unsigned(local.tm_mday))};
  return std::chrono::sys_days(date).time_since_epoch().count();
}

int GameUtility::GetCalenderDaysDifference(double next, double previous) { return LocalDay(next) - LocalDay(previous); }

std::string GameUtility::ToPercentage(double value) { return Format(value, "0.##") + "%"; }
