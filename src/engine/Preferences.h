#pragma once

#include "engine/File.h"

// Small values of this player that live outside the save. They reach the disk on Flush().
class Preferences {
 public:
  static Preferences& Get();

  void Open(const Path& file);
  int GetInt(std::string_view key, int fallback = 0) const;
  double GetNumber(std::string_view key, double fallback = 0) const;
  std::string GetText(std::string_view key, std::string fallback = {}) const;
  bool Has(std::string_view key) const { return values.contains(key); }
  void Set(std::string_view key, boost::json::value value);
  void Delete(std::string_view key);
  void DeleteAll();
  bool Flush();

 private:
  Path file;
  boost::json::object values;
  bool hasChanged = false;
};
