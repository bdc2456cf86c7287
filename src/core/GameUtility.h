#pragma once

#include "engine/Engine.h"

// Hands out the elements of a sequence in turn, without end.
template <class T>
class CircularArray {
 public:
  explicit CircularArray(std::vector<T> array) : array(std::move(array)) {
    if (this->array.empty()) throw std::invalid_argument("a circle needs at least one element");
  }
  const T& Next() {
    index = (index + 1) % int(array.size());
    return array[size_t(index)];
  }
  const T& Previous() {
    index = index > 0 ? index - 1 : int(array.size()) - 1;
    return array[size_t(index)];
  }

 private:
  std::vector<T> array;
  int index = -1;
};

// Small jobs that come up everywhere. Times are in seconds; dates are seconds since 1970.
struct GameUtility {
  // "2 days, 5 hours, 3 minutes, 0 seconds", "2d, 5h", "2d, 5h, 3m, 0s".
  static std::string TimeSpanFormat_DHMS(double seconds);
  static std::string TimeSpanFormat_DH(double seconds);
  static std::string TimeSpanFormat_dhms(double seconds);
  // The two largest parts that matter: "1d 5h", "5h 3m", "3m 0s".
  static std::string TimeSpanFormat_DH_Auto(double seconds);
  // All that matter: "2h, 0m, 7s".
  static std::string TimeSpanFormat_dhms_Auto(double seconds);
  // "03d:04h:05m".
  static std::string TimeSpanFormat_dhms_Auto_DigitalClock(double seconds);

  // Midnights of the player's calendar between two moments.
  static int GetCalenderDaysDifference(double next, double previous);
  static int GetCalenderDaysDifferencePositiveOnly(double next, double previous) {
    return std::max(0, GetCalenderDaysDifference(next, previous));
  }

  // "12.35%": the number itself with two places at most.
  static std::string ToPercentage(double value);

  // "orvo's house" becomes "Orvo's house", and "Orvo's House". An empty text throws.
  static std::string FirstCharToUpper(std::string text);
  static std::string TitleCase(std::string text);
  // Nothing when the text doesn't end so.
  static std::optional<std::string> RemoveSuffix(std::string_view text, std::string_view suffix,
                                                 bool ignoreCase = false);
  // A and a are 1.
  static int GetIndexOfAlphabet(char letter);

  // The position of s between a1 and a2, as the same position between b1 and b2; not clamped.
  static float Map(float s, float a1, float a2, float b1, float b2) { return (s - a1) * (b2 - b1) / (a2 - a1) + b1; }

  template <class List>
  static auto& Random(List& items) {
    return Engine::Get().random.Pick(items);
  }
  // In so many of a hundred cases.
  static bool RandomBools(float percentage) { return Engine::Get().random.Float(0, 100) <= percentage; }
  template <class T>
  static void Shuffle(std::vector<T>& items) {
    Engine::Get().random.Shuffle(items);
  }
};
