#include "save/DateTime.h"

#include "engine/Format.h"
#include "engine/Record.h"

std::string DateTime::ToText() const {
  const std::time_t second = std::time_t(std::floor(utc));
  std::tm local{};
  localtime_r(&second, &local);
  const long minutes = std::abs(local.tm_gmtoff) / 60;
  std::string text = DateText(utc + double(local.tm_gmtoff));
  text.pop_back();
  return text + fmt::format("{}{:02}:{:02}", local.tm_gmtoff < 0 ? '-' : '+', minutes / 60, minutes % 60);
}

boost::json::value DateTime::ToOwnJson() const { return boost::json::string(ToText()); }

void DateTime::FromOwnJson(const boost::json::value& json) {
  const std::optional<double> read = ParseDate(ReadText(json));
  if (!read) throw WrongValue("expected a date");
  utc = *read;
}
