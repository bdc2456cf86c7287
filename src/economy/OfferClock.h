#pragma once

// What offers and all that they sell for a while go by: the calendar of the player's device in UTC, moved on by what
// developers have stored. Dates are seconds since 1970; what never ends does so at infinity.
struct OfferClock {
  static constexpr double never = std::numeric_limits<double>::infinity();
  static double Now();
  // Whether so many seconds have passed since then. Who has turned his calendar back doesn't wait until it gets there
  // again, except for what never ends.
  static bool IsOver(double since, double seconds);
  // The midnight at which today began.
  static double Today();

  // In seconds.
  static double DebugOffset();
  static void SetDebugOffset(double seconds);
};
