#pragma once

#include "engine/Enum.h"

ENUM(AnalyticsSeverity, Debug, Info, Warning, Error, Critical)

// The game's own analytics: what is played, earned, spent and bought. All of it goes to the journal.
struct Analytics {
  // "prestige_1:mission:complete", and how much or how long.
  static void Design(const std::string& id, std::optional<double> value = {});
  // A currency was earned, or spent, for this kind of thing and this thing.
  static void Earned(const std::string& currency, double amount, const std::string& itemType,
                     const std::string& itemId);
  static void Spent(const std::string& currency, double amount, const std::string& itemType, const std::string& itemId);
  // Real money was paid.
  static void Business(const std::string& currency, int cents, const std::string& itemType, const std::string& itemId,
                       const std::string& cartType);
  static void Error(AnalyticsSeverity severity, const std::string& text);
  // From now on each advert that is shown is reported, too.
  static void SubscribeToImpressions();
  // Sets one of three values that all later events carry.
  static void SetDimension(int number, const std::string& value);
};

// Events for the service that finds out through which adverts players have come.
struct Attribution {
  static void Send(const std::string& name, const std::string& parameter, const std::string& value);
};

// Problems, and values that a report of a crash would tell besides.
struct CrashReports {
  static void SetKey(const std::string& key, const std::string& value);
  static void Report(const std::string& problem);
};
