/*
 * Formats texts in the selected language on demand and keeps the result. The stored language code
 * also marks whether that result is current: clearing it forces a new build at the next read. The
 * controller reads the text again after each change of language, key or values.
 */
#include "toolbox/LocalizeStringStateController.h"

#include "core/GameChapter.h"

const std::string& CustomLocalizeTextWithOneParameter::SetValues(std::vector<TextArgument> next) {
  // Must compare before the move empties next; equal values keep the finished text.
  if (next != values) language.clear();
  values = std::move(next);
  return outputString();
}

void CustomLocalizeTextWithOneParameter::ChangeKey(TextKey next) {
  key = std::move(next);
  language.clear();
}

const std::string& CustomLocalizeTextWithOneParameter::outputString() {
  const std::string& selected = Texts::Selected().code;
  if (language != selected) {
    language = selected;
    text = FormatText(key.Find(), values);
  }
  return text;
}

void LocalizeStringStateController::OnCreate() {
  Texts::OnChanged().Add(this, &LocalizeStringStateController::Refresh);
  Refresh();
}

void LocalizeStringStateController::ChangeKey(const std::string& tableName, const std::string& key) {
  text.ChangeKey({tableName, key});
  Refresh();
}

void LocalizeStringStateController::UpdateMultipleValue(std::vector<TextArgument> values) {
  text.SetValues(std::move(values));
  Refresh();
}

void LocalizeStringStateController::Refresh() { Find<Text>()->Set(text.outputString()); }

void LocalizationBasedOnPrestige::OnCreate() {
  const bool isChapter = GameChapter::GetCurrentPrestigeLevel() == prestigeLevel;
  // With match false the key applies in every chapter except this one.
  if (isChapter == match) Find<LocalizeStringStateController>()->ChangeKey(stringRef.table, stringRef.key);
}
