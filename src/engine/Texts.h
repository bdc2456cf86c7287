#pragma once

#include "engine/Event.h"
#include "engine/Format.h"

struct Language {
  // "en", "de": also the folder of its tables in content/texts.
  std::string code;
  // The language's name, as its speakers call it.
  std::string name;
  std::string englishName;
};

// All texts that the player reads: one file per language and table. What a language lacks comes from English.
class Texts {
 public:
  static const std::vector<Language>& Languages();
  static const Language& Selected();
  // An unknown code changes nothing.
  static void Select(std::string_view code);
  // The code of the computer's own language; empty when the game doesn't speak it.
  static std::string SystemLanguage();

  // The text as written, or "table/key" with one warning when there is none.
  static const std::string& Find(const std::string& table, const std::string& key);
  static bool Has(const std::string& table, const std::string& key);

  static Event<>& OnChanged();
};

// A text by its place, for what is shown while the language may change: Create<Text>(TextKey{"common", "town"}).
struct TextKey {
  std::string table, key;
  const std::string& Find() const { return Texts::Find(table, key); }
};

template <class... Args>
std::string Tr(const std::string& table, const std::string& key, const Args&... args) {
  return FillText(Texts::Find(table, key), args...);
}
