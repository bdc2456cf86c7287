#include "save/EnhancedScopedDataSystem.h"

#include <charconv>

DataScope& EnhancedScopedDataSystem::Scope(std::string_view name) {
  const auto found = scopes.find(name);
  return found != scopes.end() ? found->second : scopes[std::string(name)];
}

void EnhancedScopedDataSystem::DeleteKey(std::string_view scope, std::string_view key) {
  if (Scope(scope).values.erase(key) > 0) ++changes;
}

void EnhancedScopedDataSystem::Write(std::string_view scope, std::string_view key, boost::json::value value) {
  boost::json::value& place = Scope(scope).values[key];
  if (place == value) return;
  place = std::move(value);
  ++changes;
}

int64_t EnhancedScopedDataSystem::ToWhole(const boost::json::value& value, int64_t fallback) {
  return int64_t(ToNumber(value, double(fallback)));
}

double EnhancedScopedDataSystem::ToNumber(const boost::json::value& value, double fallback) {
  if (value.is_number()) return value.to_number<double>();
  if (value.is_bool()) return value.get_bool();
  const auto* text = value.if_string();
  double number = 0;
  if (!text || std::from_chars(text->data(), text->data() + text->size(), number).ec != std::errc()) return fallback;
  return number;
}

std::string EnhancedScopedDataSystem::ToText(const boost::json::value& value) {
  return value.is_string() ? std::string(value.get_string()) : WriteJson(value);
}
