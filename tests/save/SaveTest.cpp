#include <gtest/gtest.h>
#include <unistd.h>

#include "core/Game.h"
#include "save/ScopeExtensions.h"

struct SaveTest : testing::Test {
  const Path folder = std::filesystem::temp_directory_path() / fmt::format("save{}", getpid());
  const Path main = folder / "player_data.bin";
  ~SaveTest() override { std::filesystem::remove_all(folder); }
};

TEST_F(SaveTest, ComesBackAfterFiveSecondsAndAfterEnding) {
  {
    Game game({.data = folder});
    GlobalExtension::SetGlobalValue("tons", 5);
    game.engine.RunFor(5.1f);
    while (AppStatic::DataSystem().IsSaving()) game.engine.Frame(1.0f / 60);
    GlobalExtension::SetGlobalValue("tons", 6);
    EXPECT_TRUE(std::filesystem::exists(main));
    EnhancedScopedDataSystem copy({.folder = folder, .encryptionKey = AppStatic::DEFAULT_ENCRYPTION_CODE});
    EXPECT_EQ(copy.GetValue<int>("global", "tons"), 5);
  }
  Game game({.data = folder});
  EXPECT_EQ(GlobalExtension::GetGlobalValue<int>("tons"), 6);
  EXPECT_FALSE(AppStatic::DataSystem().HasUnsavedChanges());
}
