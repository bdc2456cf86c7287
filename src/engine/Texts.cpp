#include "engine/Texts.h"

#include "engine/Content.h"
#include "engine/InEnglish.h"
#include "engine/Log.h"
#include "engine/NumberMarks.h"

namespace {

using Table = std::unordered_map<std::string, std::string>;

struct State {
  std::vector<Language> languages;
  // One for each language.
  std::vector<NumberMarks> numbers;
  size_t selected = 0;
  // By language, then by name; read when first asked for.
  std::map<std::string, std::map<std::string, Table>> tables;
  std::unordered_map<std::string, std::string> missing;
  Event<> onChanged;
};

State& Get() {
  static State* state = new State;
  return *state;
}

struct LanguageRecord {
  std::string code, name, englishName;
  // The marks in "1,234.5", the last one first.
  std::string numbers = ".,";
  void Check() const {
    if (numbers.size() != 2) throw WrongValue("numbers must be two marks, such as \".,\"");
  }
  FIELDS(code, name, englishName, numbers)
};

const std::string* FindIn(const std::string& language, const std::string& table, const std::string& key) {
  const auto [texts, isNew] = Get().tables[language].try_emplace(table);
  if (isNew) {
    const std::string file = "texts/" + language + "/" + table;
    if (language == "en" || Content::Exists(file)) Content::Load(texts->second, file);
  }
  const auto found = texts->second.find(key);
  return found == texts->second.end() ? nullptr : &found->second;
}

const std::string* FindText(const std::string& table, const std::string& key) {
  static const std::string english = "en";
  const std::string* text = FindIn(Texts::Selected().code, table, key);
  return text ? text : FindIn(english, table, key);
}

}  // namespace

const std::vector<Language>& Texts::Languages() {
  std::vector<Language>& languages = Get().languages;
  if (languages.empty()) {
    std::vector<LanguageRecord> records;
    Content::Load(records, "texts/languages");
    for (const LanguageRecord& record : records) {
      languages.push_back({record.code, record.name, record.englishName});
      Get().numbers.push_back({record.numbers[0], record.numbers[1]});
    }
    if (languages.empty()) languages.push_back({"en", "English", "English"});
  }
  return languages;
}

const Language& Texts::Selected() { return Languages()[Get().selected]; }

void Texts::Select(std::string_view code) {
  for (size_t i = 0; i < Languages().size(); ++i) {
    if (Languages()[i].code != code || i == Get().selected) continue;
    Get().selected = i;
    NumberMarks::shown = Get().numbers[i];
    Get().onChanged.Raise();
    return;
  }
}

InEnglish::InEnglish()
    : selected(std::exchange(Get().selected, 0)), numbers(std::exchange(NumberMarks::shown, NumberMarks())) {}
InEnglish::~InEnglish() {
  Get().selected = selected;
  NumberMarks::shown = numbers;
}

std::string Texts::SystemLanguage() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    const std::string code = std::string(value).substr(0, 2);
    for (const Language& language : Languages()) {
      if (language.code == code) return code;
    }
    break;
  }
  return "";
}

const std::string& Texts::Find(const std::string& table, const std::string& key) {
  if (const std::string* text = FindText(table, key)) return *text;
  const auto [place, isNew] = Get().missing.try_emplace(table + "/" + key, table + "/" + key);
  // One message is enough for a table that is missing or broken.
  if (isNew && !Get().tables["en"][table].empty()) LogWarning("texts: there is no entry {}", place->first);
  return place->second;
}

bool Texts::Has(const std::string& table, const std::string& key) { return FindText(table, key) != nullptr; }
Event<>& Texts::OnChanged() { return Get().onChanged; }
