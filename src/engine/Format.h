#pragma once

// All numbers and dates take their form here. Numbers are written as the player reads them; for others see NumberMarks.

// Patterns: "0" and "0.00" show so many places at least, "#.##" so many at most; halves go away from zero. "00.00" pads
// the whole part, as "D2" does; "F2" is "0.00".
std::string Format(double value, std::string_view pattern);

// Replaces {0}, {1:0.0}, … by the arguments. A place without an argument stays as it is.
using TextArgument = std::variant<std::string, double>;
std::string FormatText(std::string_view text, std::span<const TextArgument> arguments);

template <class T>
TextArgument ToArgument(const T& value) {
  if constexpr (std::is_arithmetic_v<T>) {
    return double(value);
  } else {
    return std::string(value);
  }
}

template <class... Args>
std::string FillText(std::string_view text, const Args&... args) {
  const std::array<TextArgument, sizeof...(Args)> arguments{ToArgument(args)...};
  return FormatText(text, arguments);
}

// Seconds since 1970 as "2026-12-22T19:29:29.5Z", and back. Nothing when the text is no date.
std::string DateText(double utc);
std::optional<double> ParseDate(std::string_view text);

// Steps of 100 ns since the year 1, as older saves count time.
int64_t ToTicks(double utc);
double FromTicks(int64_t ticks);
