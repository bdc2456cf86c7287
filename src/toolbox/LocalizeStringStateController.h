#pragma once

#include "engine/Widget.h"
#include "names/GamePrestigeLevel.h"

// A text with gaps, such as "{0} orders left", that stays right when the language changes. What fills the gaps may
// change at any time.
class CustomLocalizeTextWithOneParameter {
 public:
  CustomLocalizeTextWithOneParameter(std::string table, std::string key) : key{std::move(table), std::move(key)} {}
  const std::string& SetStringValue(std::string value) { return SetValues({std::move(value)}); }
  const std::string& SetIntValue(int value) { return SetValues({double(value)}); }
  const std::string& SetValues(std::vector<TextArgument> next);
  void ChangeKey(TextKey next);
  // In the language chosen now; put together anew only when something changed.
  const std::string& outputString();

 private:
  TextKey key;
  std::vector<TextArgument> values;
  std::string language, text;
};

// Keeps such a text on a label:
//   count = label->Add<LocalizeStringStateController>(TextKey{"trash_hub", "orders_left"});
//   count->UpdateValue("3");
class LocalizeStringStateController : public Component {
 public:
  explicit LocalizeStringStateController(TextKey key) : text(std::move(key.table), std::move(key.key)) {}
  void OnCreate() override;
  void ChangeKey(const std::string& tableName, const std::string& key);
  void UpdateValue(const std::string& value) { UpdateMultipleValue({value}); }
  void UpdateMultipleValue(std::vector<TextArgument> values);

 private:
  void Refresh();
  CustomLocalizeTextWithOneParameter text;
};

// Gives the label's LocalizeStringStateController another text in one chapter or, without "match", in all others.
class LocalizationBasedOnPrestige : public Component {
 public:
  LocalizationBasedOnPrestige(GamePrestigeLevel prestigeLevel, bool match, TextKey stringRef)
      : prestigeLevel(prestigeLevel), match(match), stringRef(std::move(stringRef)) {}
  void OnCreate() override;

 private:
  const GamePrestigeLevel prestigeLevel;
  const bool match;
  const TextKey stringRef;
};
