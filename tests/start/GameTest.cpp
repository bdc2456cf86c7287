#include "TestFolder.h"
#include "engine/Input.h"
#include "engine/KeptPicture.h"
#include "engine/Script.h"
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

// Everything that the first quarter has, and what the player does with it.
TEST(Game, OnlyWhatChangesIsDrawnAndNothingIsForgotten) {
  const TestFolder folder;
  Game game({.data = folder, .width = 360, .height = 640});
  const auto run = [&](float seconds) {
    for (int frames = int(seconds * 60); frames > 0; --frames) {
      game.engine.Frame(1.0f / 60);
      Screen::Draw();
    }
  };
  const Vec2 middle{180, 320};
  const auto drag = [&](Vec2 way) {
    Input::TouchDown(0, middle);
    for (int i = 1; i <= 10; ++i) {
      Input::TouchMove(0, middle + way * (float(i) / 10));
      run(0.02f);
    }
    CheckKeptPicture("one drags the town");
    Input::TouchUp(0, middle + way);
    run(1);
  };
  run(2);
  CheckKeptPicture("the game loads");
  game.engine.RunFor(20);
  run(0.5f);
  CheckKeptPicture("the town lives");
  for (const Vec2 way : {Vec2{-83, 31}, {57, -120}, {3, 1}}) drag(way);
  CheckKeptPicture("it comes to rest");
  Input::TurnWheel(-3, middle);
  run(0.3f);
  CheckKeptPicture("one looks from farther away");
  Script(game).Tap("depot");
  run(0.2f);
  CheckKeptPicture("a panel comes up");
  run(1);
  CheckKeptPicture("it's open");
  Input::PressKey("Escape");
  run(0.2f);
  CheckKeptPicture("it closes");
}
