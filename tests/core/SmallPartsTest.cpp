#include <gtest/gtest.h>

#include "core/AnvraCrypto.h"
#include "core/BiMap.h"
#include "core/CommandManager.h"
#include "core/GameViewController.h"
#include "core/StringBuilderToCSV.h"
#include "core/ValueProvider.h"
#include "engine/Engine.h"
#include "engine/Log.h"

TEST(ValueProvider, GivesTheValueOfTheFirstConditionThatHolds) {
  const auto value = [](double x) {
    IntValueProvider provider{0,
                              {{Condition("x >"), 1},
                               {Condition("x * 2"), 2},
                               {Condition("y > 0"), 3},
                               {Condition("x > 5"), 10},
                               {Condition("(x + 1) / 2 > 1 && !(x == 4)"), 20}}};
    return provider.GetValue(std::make_shared<std::map<std::string, double>>(std::map<std::string, double>{{"x", x}}));
  };
  LogCapture log;
  EXPECT_EQ(value(7), 10);
  EXPECT_EQ(log.Count(LogLevel::Error), 3);
  EXPECT_EQ(value(3), 20);
  EXPECT_EQ(value(4), 0);
  EXPECT_EQ(value(0), 0);
}

TEST(BiMap, KeepsBothSidesInStep) {
  BiMap<int, std::string> map;
  map.Add(1, "x");
  EXPECT_THROW(map.Add(2, "x"), std::invalid_argument);
  EXPECT_THROW(map.Add(1, "y"), std::invalid_argument);
  EXPECT_EQ(map.Reverse().at("x"), 1);
  EXPECT_FALSE(map.Remove(2));
  EXPECT_TRUE(map.Remove(1));
  EXPECT_TRUE(map.Reverse().empty());
}

TEST(CommandManager, RunsOneAfterTheOther) {
  Engine engine{{}};
  LogCapture log;
  static std::string order;
  order.clear();
  struct Slow : ICommandSequenceExecute {
    void Execute() override { order += 's'; }
  };
  CommandManager::Register("Slow", [] { return std::make_shared<Slow>(); });
  const auto first = std::make_shared<Slow>();
  CommandManager::FireCommand(first);
  CommandManager::FireByName({"Slow", "Missing"}, [] { order += '.'; });
  EXPECT_EQ(order, "s");
  CommandManager::ReleaseCommand(first);
  EXPECT_EQ(order, "ss");
  EXPECT_TRUE(CommandManager::IsBusy());
  CommandManager::Clear();
  CommandManager::FireByName({}, [] { order += '!'; });
  EXPECT_EQ(order, "ss!");
  EXPECT_FALSE(CommandManager::IsBusy());
}

TEST(StringBuilderToCSV, WritesAndReadsATable) {
  StringBuilderToCSV table;
  table.SetHeader({"a", "b"});
  table.AddRow({"1"});
  table.AddRow({"2", "x", "dropped"});
  EXPECT_EQ(table.ToString(), "a\tb\n1\t\n2\tx\n");
  table.SetDelimiter(";");
  table.LoadCSV({"name;;open", "", "Yard; 1,000 ; YES"});
  ASSERT_EQ(table.GetRows().size(), 2u);
  const StringBuilderToCSV::Row& row = table.GetRows()[1];
  EXPECT_EQ(row.GetValue("NAME")->rowValue, "Yard");
  EXPECT_EQ(row.cells[1].GetAsInt(), 1000);
  EXPECT_TRUE(row.GetValue("open")->GetAsBoolean());
  EXPECT_EQ(row.GetValue("other"), nullptr);
}

TEST(AnvraCrypto, GivesBackWhatItHid) {
  for (const std::string text : {"", "fifteen letters", "sixteen letters!", "Müll für 5 €"}) {
    const std::string hidden = AnvraCrypto::Encrypt(text);
    EXPECT_EQ(hidden.size(), text.size() < 16 ? 24u : 44u);
    EXPECT_EQ(AnvraCrypto::Decrypt(hidden), text);
  }
  EXPECT_THROW(AnvraCrypto::Decrypt("no code"), std::invalid_argument);
  EXPECT_THROW(AnvraCrypto::Decrypt("AAAAAAAAAAAAAAAAAAAAAA=="), std::invalid_argument);
}

TEST(GameViewController, KnowsTheViewsThatExist) {
  Engine engine{{}};
  const auto store = engine.Scene().Create<BaseCanvasUIParentOfModule>(GameViewID{"store"});
  engine.Scene().Create<BaseCanvasUIParentOfModule>(GameViewID{"store"});
  EXPECT_EQ(GameViewController::Views().size(), 2u);
  store->Destroy();
  ASSERT_EQ(GameViewController::Views().size(), 1u);
  EXPECT_EQ(GameViewController::Views()[0]->gameViewID, GameViewID{"store"});
}
