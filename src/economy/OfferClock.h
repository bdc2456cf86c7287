#pragma once

// The time for offers and all that they sell for a while: the calendar of the player's device in UTC, moved on by what
// developers have stored. Dates are seconds since 1970; what never ends does so at infinity.
struct OfferClock {
  static constexpr double never = std::numeric_limits<double>::infinity();
  static double Now();
  // Whether so many seconds have passed since then. A start in the future, left by a calendar that was turned back,
  // counts as over, unless the time never ends.
  static bool IsOver(double since, double seconds);
  // The midnight at which today began.
  static double Today();

  // In seconds.
  static double DebugOffset();
  static void SetDebugOffset(double seconds);
};
