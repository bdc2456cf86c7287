#include "engine/Preferences.h"

#include "engine/Json.h"

Preferences& Preferences::Get() {
  static Preferences preferences;
  return preferences;
}

void Preferences::Open(const Path& path) {
  file = path;
  values.clear();
  hasChanged = false;
  const std::optional<std::string> text = ReadFile(path);
  boost::json::value read;
  if (text && TryParseJson(read, *text, path.string()) && read.is_object()) {
    values = std::move(read.get_object());
    return;
  }
  // What can't be read is kept for whoever wants to mend it by hand.
  std::error_code ignored;
  if (std::filesystem::exists(path, ignored)) RenameFile(path, path.string() + ".rejected");
}

int Preferences::GetInt(std::string_view key, int fallback) const {
  return int(
      std::clamp<double>(GetNumber(key, fallback), std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

double Preferences::GetNumber(std::string_view key, double fallback) const {
  const boost::json::value* value = values.if_contains(key);
  return value && value->is_number() ? value->to_number<double>() : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string fallback) const {
  const boost::json::value* value = values.if_contains(key);
  return value && value->is_string() ? std::string(value->get_string()) : fallback;
}

void Preferences::Set(std::string_view key, boost::json::value value) {
  values[key] = std::move(value);
  hasChanged = true;
}

void Preferences::Delete(std::string_view key) { hasChanged |= values.erase(key) > 0; }

void Preferences::DeleteAll() {
  hasChanged = true;
  values.clear();
}

bool Preferences::Flush() {
  if (!hasChanged || file.empty()) return true;
  hasChanged = !ReplaceFile(file, WriteJson(values, {2}));
  return !hasChanged;
}
