#include "economy/Global_Data_Provider.h"
#include "progression/PrestigeHandler.h"
#include "town/TownTest.h"

using Global_Data_ProviderTest = TownTest;

TEST_F(Global_Data_ProviderTest, NoLevelIsSoldThatDoesNothing) {
  for (const int chapter : {0, 1, 2, 3}) {
    PrestigeHandler::SetCurrentPrestigeLevel(chapter);
    Enter();
    for (UpgradeLine* line : Global_Data_Provider::Get().GetProperties()) {
      for (int level = 0; level < line->Cap(); ++level) {
        EXPECT_NE(line->ValueAt(level), line->ValueAt(level + 1)) << line->GetRules().id << ", level " << level;
      }
    }
  }
}
