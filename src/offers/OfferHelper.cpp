#include "offers/OfferHelper.h"

#include "core/TimeSpans.h"
#include "economy/OfferClock.h"
#include "engine/Texts.h"

namespace Offers {

double Helper::CreateTimeSpan(double value, const std::string& unit) {
  static const std::map<std::string, double> seconds{{"Seconds", 1}, {"Minutes", 60}, {"Hours", 3600}, {"Days", 86400}};
  if (value < 0) return OfferClock::never;
  const auto known = seconds.find(unit);
  return std::round(value * (known == seconds.end() ? 60 : known->second) * 1000) / 1000;
}

std::string Helper::GetFormatted(double seconds) {
  return seconds < 86400 ? GetColonFormat(seconds) : GetSpaceAndSuffixFormat(seconds);
}

std::string Helper::GetColonFormat(double seconds) {
  const int64_t all = int64_t(std::clamp(seconds, 0.0, 1e12));
  return fmt::format("{:02}:{:02}:{:02}", all / 3600 % 24, all / 60 % 60, all % 60);
}

std::string Helper::GetSpaceAndSuffixFormat(double seconds) {
  seconds = std::clamp(seconds, 0.0, 1e12);
  return seconds < 60 ? Tr("common", "seconds", int(seconds)) : TimeSpans::TimeSpanFormat_DH_Auto(seconds);
}

std::string Helper::GetFormatted(IdleCurrency amount) {
  static constexpr const char* suffixes[] = {"", "K", "M", "B", "T"};
  double number = std::trunc(amount.RealValue());
  size_t suffix = 0;
  for (; number >= 1000 && suffix < 4; ++suffix) number = std::floor(number / 1000);
  return fmt::format("{:.0f}{}", number, suffixes[suffix]);
}

std::string Helper::Translate(const std::string& id) { return Texts::Has("Offers", id) ? Tr("Offers", id) : id; }

}  // namespace Offers
