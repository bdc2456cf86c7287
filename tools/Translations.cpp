// Prints the English texts that another language still lacks: translations de. They show in English until then.
#include "engine/Content.h"
#include "engine/Texts.h"

int main(int count, char** words) {
  for (const Language& language : Texts::Languages()) {
    if (language.code == "en" || (count > 1 && language.code != words[1])) continue;
    for (const std::string& file : Content::List("texts/en")) {
      const std::string translated = "texts/" + language.code + "/" + Path(file).stem().string();
      std::map<std::string, std::string> english, texts;
      Content::Load(english, file);
      if (Content::Exists(translated)) Content::Load(texts, translated);
      for (const auto& [key, text] : english) {
        if (!texts.contains(key)) fmt::print("{}.json: \"{}\": \"{}\"\n", translated, key, text);
      }
    }
  }
}
