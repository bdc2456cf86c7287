#include "core/LanguageHandler.h"

#include "engine/Texts.h"
#include "save/ScopeExtensions.h"

static constexpr const char* key = "selectedLanguageID";
// Stands in the store for the computer's own language.
static constexpr const char* systemLanguage = "#";

void LanguageHandler::SetLanguage() {
  const std::string stored = FtueCommonExtension::GetFtueCommonValue<std::string>(key, systemLanguage);
  if (stored == systemLanguage) {
    SetLocal(Texts::SystemLanguage());
  } else {
    Texts::Select(stored);
  }
}

void LanguageHandler::SetLocal(const std::string& code) {
  Texts::Select(code);
  FtueCommonExtension::SetFtueCommonValue(key, Texts::Selected().code);
}

const std::string& LanguageHandler::GetCurrentLocalName() { return Texts::Selected().name; }
