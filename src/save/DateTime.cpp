/*
 * Writes a moment as a local date with its offset and reads it back, asking for the offset at that
 * very moment, so that dates in summer and winter can differ.
 */
#include "save/DateTime.h"

#include "engine/Format.h"
#include "engine/Record.h"

// By how many seconds the player's clock is ahead of UTC at that moment.
static long Offset(double utc) {
  const std::time_t second = std::time_t(std::floor(utc));
  std::tm local{};
  localtime_r(&second, &local);
  return local.tm_gmtoff;
}

std::string DateTime::ToText() const {
  const long offset = Offset(utc), minutes = std::abs(offset) / 60;
  std::string text = DateText(utc + double(offset));
  // The last character of DateText's result gives way to the offset: -12600 seconds become
  // "-03:30".
  text.pop_back();
  return text + fmt::format("{}{:02}:{:02}", offset < 0 ? '-' : '+', minutes / 60, minutes % 60);
}

// 82800, 23:00 UTC on the first day of 1970, is day 0, but day 1 where clocks are an hour ahead.
// Rounding down gives moments before 1970 negative days.
int DateTime::Day() const { return int(std::floor((utc + double(Offset(utc))) / 86400)); }

boost::json::value DateTime::ToOwnJson() const { return boost::json::string(ToText()); }

void DateTime::FromOwnJson(const boost::json::value& json) {
  const std::optional<double> read = ParseDate(ReadText(json));
  if (!read) throw WrongValue("expected a date");
  utc = *read;
}
