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

double KeptMoment::SecondsSince() const {
  const std::optional<int64_t> date = ParseLong(ticks), ran = ParseLong(running);
  if (!date) return 0;
  const bool isSameBoot = ParseLong(boot) == Device::BootNumber();
  const double sinceThen = Device::SecondsSinceBoot() - double(ran.value_or(0)) / 1000;
  if (ran && isSameBoot && sinceThen >= 0) return sinceThen;
  return std::max(0.0, Time::Utc() - FromTicks(*date));
}
