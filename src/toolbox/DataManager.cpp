/*
 * Stores an IdleCurrency as text with dashes in place of commas, and turns it back when reading;
 * negative values are saved as zero.
 */
#include "toolbox/DataManager.h"

IdleCurrency DataManager::GetIdleCurrency(std::string_view key, IdleCurrency fallback) {
  std::string text = GetString(key);
  // The search starts at 1, so a leading minus isn't taken for the separator.
  const size_t dash = text.find('-', 1);
  if (dash == text.npos) return fallback;
  text[dash] = ',';
  try {
    IdleCurrency value;
    value.SetValueFromString(text);
    return value;
  } catch (const std::exception& problem) {
    LogWarning("{}: {}", key, problem.what());
    return fallback;
  }
}

void DataManager::SetIdleCurrency(std::string_view key, IdleCurrency value) {
  std::string text = std::max(value, IdleCurrency::Zero).GetStringForSave();
  std::replace(text.begin(), text.end(), ',', '-');
  SetString(key, text);
}
