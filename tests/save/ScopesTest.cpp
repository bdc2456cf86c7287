#include <gtest/gtest.h>

#include "save/ScopeExtensions.h"

TEST(Scopes, ValuesAreReadAsWhatIsAsked) {
  DumpYardExtension::SetDumpYardValue("unlock", 1.0f);
  EXPECT_EQ(DumpYardExtension::GetDumpYardValue<int>("unlock"), 1);
  EXPECT_TRUE(DumpYardExtension::GetBoolFromIntDumpYard("unlock"));
  EXPECT_EQ(DumpYardExtension::GetDumpYardValue<std::string>("absent", "none"), "none");
  DumpYardExtension::SetIntFromBoolDumpYard("flag", true);
  EXPECT_FALSE(SettingExtension::HasSettingKey("flag"));
  DumpYardExtension::SetDumpYardObject("list", std::vector<int>{1, 2});
  EXPECT_EQ(DumpYardExtension::GetDumpYardValue<std::string>("list"), "[1,2]");
  EXPECT_EQ(DumpYardExtension::GetDumpYardObject<std::vector<int>>("list"), (std::vector<int>{1, 2}));
  const int64_t before = DataScope::ModificationCount();
  DumpYardExtension::SetIntFromBoolDumpYard("flag", true);
  EXPECT_EQ(DataScope::ModificationCount(), before);
}
