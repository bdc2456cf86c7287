#pragma once

#include "engine/Record.h"

// What conditions may name: "level", "gems", … Shared with those who keep it up to date.
using GameModelScriptable = std::map<std::string, double>;
using GameModel = std::shared_ptr<const GameModelScriptable>;

// A condition as designers write it: "level > 5 && gems <= 20". It may calculate with + - * / and brackets.
class Condition {
 public:
  explicit Condition(std::string text = {}) : text(std::move(text)) {}
  // Belongs to the first model that it is asked about. Throws when the text is broken, names something unknown or gives
  // a number.
  bool Holds(const GameModel& model);

  boost::json::value ToOwnJson() const { return boost::json::string(text); }
  void FromOwnJson(const boost::json::value& json) { text = ReadText(json); }

 private:
  std::string text;
  GameModel values;
};

// A value that depends on how the game stands: that of the first condition that holds, or else the default.
template <class T>
struct ValueProviderGroup {
  struct ValueProviderConditionPair {
    Condition conditionalExpression;
    T value{};
    FIELDS(conditionalExpression, value)
  };
  T defaultValue{};
  std::vector<ValueProviderConditionPair> valueOptions;
  FIELDS(defaultValue, valueOptions)

  // A broken condition is logged and passed over.
  T GetValue(const GameModel& model);
};
using IntValueProvider = ValueProviderGroup<int>;
// The same under another name, for values that stand in a file of content/tuning.
template <class T>
using ValueProviderGroupScriptable = ValueProviderGroup<T>;
using IntValueProviderScriptable = ValueProviderGroupScriptable<int>;

void LogBrokenCondition(const std::exception& failure);

template <class T>
T ValueProviderGroup<T>::GetValue(const GameModel& model) {
  for (ValueProviderConditionPair& option : valueOptions) {
    try {
      if (option.conditionalExpression.Holds(model)) return option.value;
    } catch (const std::exception& failure) {
      LogBrokenCondition(failure);
    }
  }
  return defaultValue;
}

struct IConfig {
  virtual ~IConfig() = default;
  virtual std::string Key() const = 0;
};

// Settings by their key, for the whole game. A second one under a key, or asking for one that isn't there, throws.
struct ConfigProvider {
  static void Add(std::shared_ptr<IConfig> config);
  static bool Contain(const std::string& key);
  static IConfig& Get(const std::string& key);
  static bool Remove(const std::string& key);
  static void Clear();
};
