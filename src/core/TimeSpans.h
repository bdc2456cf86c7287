#pragma once

// A stretch of time in seconds, as the player reads it.
struct TimeSpans {
  // "2 days, 5 hours, 3 minutes, 0 seconds", "2d, 5h", "2d, 5h, 3m, 0s".
  static std::string TimeSpanFormat_DHMS(double seconds);
  static std::string TimeSpanFormat_DH(double seconds);
  static std::string TimeSpanFormat_dhms(double seconds);
  // The two largest parts that matter: "1d 5h", "5h 3m", "3m 0s".
  static std::string TimeSpanFormat_DH_Auto(double seconds);
  // All parts that matter: "2h, 0m, 7s".
  static std::string TimeSpanFormat_dhms_Auto(double seconds);
  // "03d:04h:05m".
  static std::string TimeSpanFormat_dhms_Auto_DigitalClock(double seconds);
};
