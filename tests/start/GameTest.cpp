#include "TestFolder.h"
#include "start/CommandLine.h"
#include "start/Game.h"

static std::string FailureOf(const std::function<void()>& call) {
  try {
    call();
    return "";
  } catch (const std::exception& problem) {
    return problem.what();
  }
}

TEST(Game, OnlyOneCopyUsesAFolder) {
  const TestFolder folder;
  {
    const FolderLock other(folder);
    EXPECT_EQ(FailureOf([&] { Game game({.data = folder}); }),
              folder.string() + ": another copy of the game is using this folder; close it first");
  }
  EXPECT_EQ(FailureOf([&] { Game game({.data = folder}); }), "");
}

TEST(Game, AFolderThatCantBeWrittenIsNamed) {
  EXPECT_EQ(FailureOf([] { Game game({.data = "/proc/vellumtide"}); }),
            "/proc/vellumtide: the game can't keep its data there (No such file or directory); choose another folder "
            "with --data DIR");
  const std::string endless(300, 'x');
  EXPECT_EQ(FailureOf([&] { Game game({.data = "/tmp/" + endless}); }),
            "/tmp/" + endless +
                ": the game can't keep its data there (File name too long); choose another folder with --data DIR");
}

TEST(CommandLine, ReadsItsOptions) {
  const CommandLine line =
      CommandLine::Read(std::array{"--data", "/tmp/anna", "--headless", "--do", "a.txt", "--speed", "2.5"});
  EXPECT_EQ(line.data, "/tmp/anna");
  EXPECT_TRUE(line.isHeadless);
  EXPECT_EQ(line.script, "a.txt");
  EXPECT_EQ(line.speed, 2.5);
}

TEST(CommandLine, SaysWhatItCantRead) {
  for (const auto& [words, part] : std::vector<std::pair<std::vector<const char*>, std::string>>{
           {{"--fullscreen"}, "unknown option --fullscreen"},
           {{"--headless", "--data"}, "--data needs a value"},
           {{"--speed", "0"}, "--speed needs a number above 0, not \"0\""},
           {{"--speed", "3x"}, "--speed needs a number above 0, not \"3x\""},
           {{"--size", "1080x1920px"}, "--size needs a size such as 1125x2436, not \"1080x1920px\""},
           {{"--size", "1080"}, "--size needs a size such as 1125x2436, not \"1080\""}}) {
    EXPECT_EQ(FailureOf([&] { CommandLine::Read(words); }).substr(0, part.size()), part);
  }
}
