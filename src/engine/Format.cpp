#include "engine/Format.h"

#include <charconv>

#include "engine/Json.h"
#include "engine/NumberMarks.h"

NumberMarks NumberMarks::shown;

// The shortest decimal digits decide, so that 2.675 rounds as it reads and not as its binary form happens to lie.
static std::string FormatWith(NumberMarks marks, double value, std::string_view pattern) {
  if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value > 0 ? "∞" : "-∞";
  if (pattern.empty()) {
    std::string text = NumberText(value);
    if (text.ends_with(".0")) text.resize(text.size() - 2);
    std::ranges::replace(text, '.', marks.decimal);
    return text;
  }
  // "D2" is "00", "F2" is "0.00".
  std::string spelled;
  if (pattern[0] == 'D' || pattern[0] == 'F') {
    const std::string places(size_t(std::clamp(pattern.back() - '0', 0, 9)), '0');
    pattern = spelled = pattern[0] == 'D' ? places : "0." + places;
  }
  const size_t dot = std::min(pattern.find('.'), pattern.size());
  const std::string_view whole = pattern.substr(0, dot);
  const std::string_view part = pattern.substr(std::min(dot + 1, pattern.size()));
  const size_t least = size_t(std::count(part.begin(), part.end(), '0'));
  const size_t wholeLeast = size_t(std::count(whole.begin(), whole.end(), '0'));

  char buffer[400];
  const auto end = std::to_chars(buffer, buffer + sizeof buffer, std::abs(value), std::chars_format::fixed).ptr;
  std::string digits(buffer, end);
  const size_t at = std::min(digits.find('.'), digits.size());
  std::string left = digits.substr(0, at), right = digits.substr(std::min(at + 1, digits.size()));
  if (right.size() > part.size()) {
    const bool up = right[part.size()] >= '5';
    right.resize(part.size());
    // Carries from the last place towards the first.
    std::string all = left + right;
    size_t i = all.size();
    while (up && i > 0 && all[i - 1] == '9') all[--i] = '0';
    if (up && i > 0) {
      ++all[i - 1];
    } else if (up) {
      all.insert(0, "1");
    }
    left = all.substr(0, all.size() - right.size());
    right = all.substr(left.size());
  }
  while (right.size() > least && right.back() == '0') right.pop_back();
  while (right.size() < least) right += '0';
  if (left == "0" && wholeLeast == 0) left.clear();
  while (left.size() < wholeLeast) left.insert(0, "0");
  if (whole.find(',') != whole.npos) {
    for (size_t i = left.size(); i > 3; i -= 3) left.insert(i - 3, 1, marks.group);
  }
  std::string text = right.empty() ? left : left + marks.decimal + right;
  if (value < 0 && text.find_first_of("123456789") != text.npos) text.insert(0, "-");
  return text;
}

std::string Format(double value, std::string_view pattern) { return FormatWith(NumberMarks::shown, value, pattern); }
std::string PlainFormat(double value, std::string_view pattern) { return FormatWith({}, value, pattern); }

double ParsePlain(std::string_view text) {
  const size_t first = std::min(text.find_first_not_of(' '), text.size());
  const std::string_view digits = text.substr(first, text.find_last_not_of(' ') + 1 - first);
  const char* const end = digits.data() + digits.size();
  double number = 0;
  const auto [rest, failure] = std::from_chars(digits.data() + digits.starts_with('+'), end, number);
  if (failure != std::errc() || rest != end || !std::isfinite(number))
    throw std::invalid_argument(fmt::format("\"{}\" is no number", text));
  return number;
}

std::string FormatText(std::string_view text, std::span<const TextArgument> arguments) {
  std::string out;
  while (!text.empty()) {
    const size_t open = std::min(text.find('{'), text.size());
    out += text.substr(0, open);
    text.remove_prefix(open);
    const size_t close = text.find('}');
    if (text.empty() || close == text.npos) break;
    const std::string_view place = text.substr(1, close - 1);
    const size_t colon = std::min(place.find(':'), place.size());
    size_t index = 0;
    const auto [end, failure] = std::from_chars(place.data(), place.data() + colon, index);
    if (failure == std::errc() && end == place.data() + colon && index < arguments.size()) {
      const std::string_view pattern = place.substr(std::min(colon + 1, place.size()));
      if (const double* number = std::get_if<double>(&arguments[index])) {
        out += Format(*number, pattern);
      } else {
        out += std::get<std::string>(arguments[index]);
      }
    } else {
      out += text.substr(0, close + 1);
    }
    text.remove_prefix(close + 1);
  }
  out += text;
  return out;
}

static constexpr int64_t ticksAt1970 = 621355968000000000;

int64_t ToTicks(double utc) { return ticksAt1970 + std::llround(utc * 1e7); }
double FromTicks(int64_t ticks) { return double(ticks - ticksAt1970) / 1e7; }

std::string DateText(double utc) {
  using namespace std::chrono;
  const int64_t ticks = std::llround(utc * 1e7);
  const int64_t second = ticks >= 0 ? ticks / 10000000 : (ticks - 9999999) / 10000000;
  const sys_seconds time{seconds(second)};
  const sys_days day = floor<days>(time);
  const year_month_day date(day);
  const hh_mm_ss clock(time - day);
  std::string text =
      fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", int(date.year()), unsigned(date.month()), unsigned(date.day()),
                  clock.hours().count(), clock.minutes().count(), clock.seconds().count());
  if (const int64_t rest = ticks - second * 10000000) {
    text += fmt::format(".{:07}", rest);
    while (text.back() == '0') text.pop_back();
  }
  return text + "Z";
}

std::optional<double> ParseDate(std::string_view text) {
  int year = 0, month = 0, day = 0, hour = 0, minute = 0, used = 0;
  double second = 0;
  const std::string copy(text);
  if (std::sscanf(copy.c_str(), "%4d-%2d-%2dT%2d:%2d:%lf%n", &year, &month, &day, &hour, &minute, &second, &used) != 6)
    return {};
  const std::string zone = copy.substr(size_t(used));
  double offset = 0;
  if (!zone.empty() && zone != "Z") {
    int hours = 0, minutes = 0;
    if (std::sscanf(zone.c_str(), "%3d:%2d", &hours, &minutes) != 2) return {};
    offset = hours * 3600 + (zone[0] == '-' ? -minutes : minutes) * 60;
  }
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                         std::chrono::day(unsigned(day))};
  if (!date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second >= 61) return {};
  return double(std::chrono::sys_days(date).time_since_epoch().count()) * 86400 + hour * 3600 + minute * 60 + second -
         offset;
}
