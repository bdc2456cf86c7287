/*
 * Converts stored JSON values to the kind a reader asks for and keeps track of changes to a scope.
 * The conversions give nothing for what they can't read, and the templates in the header then
 * leave the reader's fallback in place. Changes end in Modified, which renews the scope's date and
 * raises the count shared by all scopes. The store compares that count with the one at its last
 * save to see whether something is due.
 */
#include "save/DataScope.h"

#include <charconv>

#include "engine/Format.h"
#include "engine/Log.h"
#include "engine/NumberMarks.h"
#include "engine/Time.h"

namespace json = boost::json;

// The whole text must be a number: "12" is read, while "12 ", "+5" and an empty text give nothing.
// As a whole number "2.5" gives nothing either, since reading stops at the point.
template <class Number>
static std::optional<Number> Parse(const json::string& text) {
  Number number = 0;
  const char* end = text.data() + text.size();
  const auto [rest, failure] = std::from_chars(text.data(), end, number);
  return failure == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

// The stored value as a whole number; a half is rounded to the even one beside it.
std::optional<int64_t> DataScope::WholeIn(const json::value& stored) {
  if (const int64_t* whole = stored.if_int64()) return *whole;
  if (const json::string* text = stored.if_string()) return Parse<int64_t>(*text);
  const std::optional<double> number = NumberIn(stored);
  // 2.5 becomes 2 and 3.5 becomes 4. The limit lies just below 2^63, about 9.22e18, because
  // converting a double outside the range of int64_t is undefined.
  return number && std::abs(*number) < 9.2e18 ? std::optional(int64_t(std::nearbyint(*number))) : std::nullopt;
}

std::optional<double> DataScope::NumberIn(const json::value& stored) {
  if (stored.is_number()) return stored.to_number<double>();
  if (const bool* flag = stored.if_bool()) return *flag;
  if (const json::string* text = stored.if_string()) return Parse<double>(*text);
  return {};
}

std::optional<bool> DataScope::FlagIn(const json::value& stored) {
  if (const json::string* text = stored.if_string()) {
    const auto is = [&](std::string_view word) {
      // The word must be given in lower case, the stored text may use either. The cast is needed
      // as tolower doesn't accept the negative values a char can have.
      return std::equal(text->begin(), text->end(), word.begin(), word.end(),
                        [](char a, char b) { return std::tolower(uint8_t(a)) == b; });
    };
    return is("true") ? std::optional(true) : is("false") ? std::optional(false) : std::nullopt;
  }
  // Text has been dealt with above, so a stored "1" is no flag and leaves the fallback, while the
  // number 1 is true.
  const std::optional<double> number = NumberIn(stored);
  return number ? std::optional(*number != 0) : std::nullopt;
}

std::optional<std::string> DataScope::TextIn(const json::value& stored) {
  if (const json::string* text = stored.if_string()) return std::string(text->data(), text->size());
  if (const bool* flag = stored.if_bool()) return *flag ? "True" : "False";
  if (stored.is_double()) return PlainFormat(stored.get_double(), "");
  if (stored.is_number()) return WriteJson(stored);
  return {};
}

DataScope::DataScope(std::string name, std::string description, bool isCloudSynced)
    : Name(std::move(name)), Description(std::move(description)), CloudSyncEnabled(isCloudSynced) {
  Modified();
}

void DataScope::Modified() {
  LastModified = Time::Utc();
  NotifyModified();
}

void DataScope::Write(std::string_view key, json::value value) {
  if (value.is_double() && !std::isfinite(value.get_double())) {
    LogError("{}/{}: a number that isn't finite can't be stored; the old value stays", Name, key);
    return;
  }
  json::value& place = values[key];
  // A new key starts as null here. An equal value returns before Modified, so writing the same
  // again leaves nothing to be saved.
  if (place == value) return;
  place = std::move(value);
  Modified();
}

void DataScope::DeleteKey(std::string_view key) {
  if (values.erase(key) > 0) Modified();
}

std::vector<std::string> DataScope::GetAllKeys() const {
  std::vector<std::string> keys;
  for (const auto& entry : values) keys.emplace_back(entry.key());
  return keys;
}

void DataScope::LoadData(json::object data) {
  // Counts as a change even when the new data equals the old.
  values = std::move(data);
  Modified();
}

void DataScope::PrintAllKeys() const {
  for (const auto& entry : values) {
    LogInfo("  [{}] {} = {} ({})", Name, std::string_view(entry.key()), WriteJson(entry.value()),
            std::string_view(json::to_string(entry.value().kind())));
  }
}
