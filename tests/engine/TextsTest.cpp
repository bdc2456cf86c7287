#include <gtest/gtest.h>

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Texts.h"

TEST(Texts, WhatALanguageLacksComesFromEnglish) {
  Engine engine{{}};
  const Path real = Content::Folder(), folder = Path(testing::TempDir()) / "texts_content";
  for (const char* language : {"en", "de"}) std::filesystem::create_directories(folder / "texts" / language);
  ReplaceFile(folder / "texts/en/greetings.json", R"({"hello": "Hello {0}, {1:0.0} t", "bye": "Bye"})");
  ReplaceFile(folder / "texts/de/greetings.json", R"({"hello": "{1:0.0} t, hallo {0}"})");
  Texts::Languages();
  Content::SetFolder(folder);
  int changes = 0;
  Texts::OnChanged().Add(&engine.Process(), [&] { ++changes; });
  Texts::Select("xx");
  Texts::Select("de");
  EXPECT_EQ(Tr("greetings", "hello", "Anna", 2), "2,0 t, hallo Anna");
  EXPECT_EQ(Tr("greetings", "bye"), "Bye");
  LogCapture log;
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Tr("greetings", "thanks"), "greetings/thanks");
  EXPECT_EQ(log.lines.size(), 1u);
  Texts::Select("en");
  EXPECT_EQ(changes, 2);
  Content::SetFolder(real);
  std::filesystem::remove_all(folder);
}

// Which arguments and pictures a text shows, in any order.
static std::multiset<std::string> PlacesIn(const std::string& text) {
  std::multiset<std::string> places;
  for (size_t at = 0; (at = text.find_first_of("{<", at)) != text.npos; ++at) {
    places.insert(text.substr(at, text.find(text[at] == '{' ? '}' : '>', at) - at));
  }
  return places;
}

TEST(Texts, TranslationsKeepTheirPlaceholders) {
  for (const Language& language : Texts::Languages()) {
    for (const std::string& file : Content::List("texts/" + language.code)) {
      std::map<std::string, std::string> english, translated;
      ASSERT_TRUE(Content::Load(english, "texts/en/" + Path(file).stem().string())) << file;
      ASSERT_TRUE(Content::Load(translated, file)) << file;
      for (const auto& [key, text] : translated) {
        EXPECT_TRUE(english.contains(key)) << file << ": " << key << " is no English text";
        EXPECT_EQ(PlacesIn(text), PlacesIn(english[key])) << file << ": " << key;
      }
    }
  }
}
