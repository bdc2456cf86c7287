#include "save/KeptMoment.h"

#include <charconv>

#include "platform/Device.h"

void KeptMoment::SetNow() const {
  ticks = std::to_string(ToTicks(Time::Utc()));
  running = std::to_string(std::llround(Device::SecondsSinceBoot() * 1000));
  boot = std::to_string(Device::BootNumber());
}

static std::optional<int64_t> ParseLong(const std::string& text) {
  int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  const bool isWhole = error == std::errc() && end == text.data() + text.size();
  return isWhole && number >= 0 ? std::optional(number) : std::nullopt;
}

std::optional<double> KeptMoment::Ran() const {
  const std::optional<int64_t> then = ParseLong(running);
  const double ran = Device::SecondsSinceBoot() - double(then.value_or(0)) / 1000;
  return then && ran >= 0 && ParseLong(boot) == Device::BootNumber() ? std::optional(ran) : std::nullopt;
}

double KeptMoment::SecondsSince() const {
  const std::optional<int64_t> date = ParseLong(ticks);
  return date ? Ran().value_or(std::max(0.0, Time::Utc() - FromTicks(*date))) : 0;
}

double KeptMoment::Date() const {
  const std::optional<int64_t> date = ParseLong(ticks);
  return date ? double(FromTicks(*date)) : 0;
}

double KeptMoment::FollowCalendar() const {
  // A clock that corrects itself moves by less than this.
  constexpr double minute = 60;
  double turned = TurnedSince();
  // After a restart nobody knows how far the calendar was turned, but it was turned back if it shows an earlier date
  // than before. That happens on a computer that doesn't know the time yet; once it does, dates move forward again.
  if (turned == 0) turned = std::min(0.0, Time::Utc() - Date());
  SetNow();
  return std::abs(turned) > minute ? turned : 0;
}

double KeptMoment::TurnedSince() const {
  const std::optional<int64_t> date = ParseLong(ticks);
  const std::optional<double> ran = Ran();
  return date && ran ? Time::Utc() - FromTicks(*date) - *ran : 0;
}
