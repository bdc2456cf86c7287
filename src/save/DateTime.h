#pragma once

// A moment, in seconds since 1970, as the store and records keep it: the local date with its offset from UTC. So it
// stays the same moment when the player travels or the clocks change.
struct DateTime {
  double utc = 0;

  DateTime() = default;
  DateTime(double utc) : utc(utc) {}
  operator double() const { return utc; }

  // "2026-12-22T20:29:29.5+01:00"
  std::string ToText() const;
  // The number of its day in the player's own calendar.
  int Day() const;

  boost::json::value ToOwnJson() const;
  void FromOwnJson(const boost::json::value& json);
};
