#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Notes.h"
#include "engine/Sound.h"

TEST(Notes, KeepTheirTimeAndPitch) {
  const Notes notes = Notes::Read("# A chord, a rest and a fall\ntempo 120\npluck 2 1 0.5 a4+a5 - a4>a3\n", "x.sound");
  ASSERT_EQ(notes.notes.size(), 3u);
  EXPECT_FLOAT_EQ(notes.notes[0].start, 1);
  EXPECT_FLOAT_EQ(notes.notes[1].from, 880);
  EXPECT_FLOAT_EQ(notes.notes[2].start, 2);
  EXPECT_FLOAT_EQ(notes.notes[2].to, 220);
}

TEST(Notes, BadLinesAreNamed) {
  for (const auto& [text, problem] : std::vector<std::pair<std::string, std::string>>{
           {"\nflute 0 1 1 a4", "x.sound: line 2: unknown word flute"},
           {"bell 0 1 1 h4", "x.sound: line 1: \"h4\" is no note such as c4 or f#3"},
           {"pad 0 1e9 1 a4", "x.sound: line 1: no sound lasts longer than ten minutes"},
           {"bell 0 -1 1 a4", "x.sound: line 1: expected a number that isn't negative"}}) {
    try {
      Notes::Read(text, "x.sound");
      ADD_FAILURE() << text;
    } catch (const std::exception& failure) {
      EXPECT_EQ(failure.what(), problem);
    }
  }
}

// Every sound of the game can be rendered, is heard and isn't too loud for the others.
TEST(Notes, AllSoundsAreHeardAndNoneShouts) {
  for (const auto& entry : std::filesystem::directory_iterator(Content::Folder() / "sounds")) {
    Notes notes = Notes::Read(*ReadFile(entry.path()), entry.path().string());
    // The beginning tells enough.
    std::erase_if(notes.notes, [](const Notes::Note& note) { return note.start > 3; });
    notes.loop = std::min(notes.loop, 3.0f);
    int loudest = 0;
    for (const int16_t sample : notes.Render()) loudest = std::max(loudest, std::abs(int(sample)));
    EXPECT_GT(loudest, 32000 / 20) << entry.path();
    EXPECT_LT(loudest, 32000 * 0.7) << entry.path();
  }
}

TEST(Sound, PlaysItsTimeWithoutADevice) {
  Engine engine{{}};
  const Ref<Sound> coin = engine.Scene().Create<Sound>("cashcollection");
  const Ref<Sound> chest = engine.Scene().Create<Sound>("Treasure_top_to_open_jump_loop");
  EXPECT_FALSE(coin->IsPlaying());
  coin->Play();
  chest->Play();
  engine.RunFor(0.5f);
  EXPECT_TRUE(coin->IsPlaying());
  engine.RunFor(5);
  EXPECT_FALSE(coin->IsPlaying());
  EXPECT_TRUE(chest->IsPlaying());
  chest->Stop();
  EXPECT_FALSE(chest->IsPlaying());
  LogCapture log;
  engine.Scene().Create<Sound>("nothing")->Play();
  EXPECT_TRUE(log.Has("nothing.sound is missing"));
}

// Music is asked for before it is ready, and more than once.
TEST(Sound, IsHeardOnceHoweverOftenItWasStarted) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine{{}};
  Sound::OpenDevice();
  const Ref<Sound> chest = engine.Scene().Create<Sound>("Treasure_top_to_open_jump_loop");
  chest->Play();
  chest->Play();
  for (int i = 0; i < 1000 && Mix_Playing(-1) == 0; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    engine.Frame(1.0f / 60);
  }
  EXPECT_EQ(Mix_Playing(-1), 1);
  chest->Stop();
  EXPECT_EQ(Mix_Playing(-1), 0);
  Sound::CloseDevice();
}
