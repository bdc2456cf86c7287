#include <gtest/gtest.h>

#include "core/MissionEventHandler.h"
#include "economy/DataStructure.h"
#include "economy/Global_Data_Provider.h"
#include "economy/Tuning.h"
#include "economy/UpgradeLine.h"
#include "save/AppStatic.h"

namespace {

const BaseUpgradeCost prices{100, {{1, 10, 1.1}, {5, 20, 1.5}}};

const UpgradeLine::Building yard{"dumpyard", GameCurrencyChangeId::DumpYard, "Dumpyard", "DumpyardUpgradePanel"};

UpgradeLine::Rules YardCapacity() {
  return {.value = BaseCapacity{12, 1.5},
          .price = prices,
          .cap = 30,
          .milestones = {10, 20, 30},
          .pattern = "0.0",
          .id = "dumpyard_capacity_data_provider",
          .missions = TypeOfLevelUp::LevelUp_DumpYard};
}

struct UpgradeLineTest : testing::Test {
  Engine engine{{}};
  Ref<DataStructure> wallet = engine.Scene().Create<DataStructure>();
  UpgradeLine line;
};

TEST(Tuning, AnswersForEachLevel) {
  EXPECT_EQ(prices(0), 100);
  EXPECT_NEAR(prices(4).RealValue(), 146.41, 1e-9);
  // The later range wins, and behind the last level its multiplier goes on.
  EXPECT_NEAR(prices(7).RealValue(), 146.41 * 1.5 * 1.5 * 1.5, 1e-9);
  EXPECT_NEAR(prices(22).RealValue() / prices(21).RealValue(), 1.5, 1e-9);
  EXPECT_NEAR((BaseEarning{20, 1.08}(50)).RealValue(), 20 * std::pow(1.08, 50), 1e-9);
  const BaseProcessingTime work{5, 0.5, 1, 0.25};
  EXPECT_EQ(work.Time()(4), 3);
  EXPECT_EQ(work.Time()(30), 1);
  EXPECT_EQ(work.Speed()(2), 1.5);
  EXPECT_EQ((DronePurchaseData{{{Currency::Gems, 40}, {Currency::Gems, 60}}}(5)), 60);
}

TEST(Tuning, RefusesWhatMakesNoSense) {
  struct Yard {
    BaseUpgradeCost cost = prices;
    BaseEarning earning{7, 2};
    LOCAL_FIELDS(cost, earning)
  } yard;
  LogCapture log;
  EXPECT_TRUE(FromJsonText(yard, R"({"cost": {"multiPlierRange": [{"minLevel": 1, "maxLevel": 9, "multiplier": 2},
                                                                  {"minLevel": 12, "maxLevel": 20, "multiplier": 2}]},
                                     "earning": {"earningMultiPlier": -1}})",
                           "tuning/yard.json"));
  EXPECT_TRUE(log.Has("tuning/yard.json: cost: multiPlierRange has a gap from 10 to 11"));
  EXPECT_TRUE(log.Has("tuning/yard.json: earning: earningMultiPlier must be above 0"));
  EXPECT_EQ(yard.cost(7), prices(7));
  EXPECT_EQ(yard.earning(1), 14);
}

TEST_F(UpgradeLineTest, ALowerCapTakesNothingThatWasBought) {
  UpgradeLine::Rules rules = YardCapacity();
  rules.key = "capacity";
  line.SetUp(yard, rules);
  line.SetLevel(28);
  rules.cap = 3;
  rules.milestones = {};
  line.SetUp(yard, rules);
  EXPECT_EQ(line.Level(), 28);
  EXPECT_EQ(line.Value(), line.ValueAt(28));
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::AtMaximum);
  EXPECT_EQ(ToJsonText(line), "28");
  line.SetUp(yard, YardCapacity());
  EXPECT_EQ(line.Level(), 28);
}

TEST_F(UpgradeLineTest, SmallPayHasCentsWhereItsStepsNeedThem) {
  line.SetUp(yard, {.value = BaseEarning{20, 1.08}, .price = prices, .cap = 200});
  EXPECT_EQ(line.ValueText() + " " + line.GainText(), "$20 +2");
  line.SetUp(yard, {.value = BaseEarning{1.6, 1.08}, .price = prices, .cap = 200});
  EXPECT_EQ(line.ValueText() + " " + line.GainText(), "$1.6 +0.1");
}

TEST_F(UpgradeLineTest, BuyingPaysRaisesAndReports) {
  line.SetUp(yard, YardCapacity());
  std::vector<float> reached;
  MissionEventHandler::Instance()->OnReachedLevelUpgrade.Add(wallet.Get(),
                                                             [&](TypeOfLevelUp property, float level, TruckModel) {
                                                               EXPECT_EQ(property, TypeOfLevelUp::LevelUp_DumpYard);
                                                               reached.push_back(level);
                                                             });
  line.StartRecord();
  wallet->SetGameCashValue(215);
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::Done);
  EXPECT_EQ(wallet->gameCurrency(), 115);
  EXPECT_EQ(line.Level(), 1);
  EXPECT_EQ(line.ValueText(), "13.5");
  EXPECT_EQ(line.GainText(), "+1.5");
  EXPECT_EQ(line.PriceText(), "110");
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::Done);
  EXPECT_FALSE(line.CanUpgrade());
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::TooExpensive);
  line.SetLevel(30);
  wallet->SetGameCashValue(1e9);
  EXPECT_FALSE(line.CanUpgrade());
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::AtMaximum);
  EXPECT_EQ(wallet->gameCurrency(), 1e9);
  EXPECT_EQ(reached, (std::vector<float>{1, 2}));
  ASSERT_TRUE(line.EndRecord());
  EXPECT_EQ(line.RecordingList()[1].upgradeCostArgs.value.ToShortString(), "110");
}

TEST_F(UpgradeLineTest, AnyCurrencyPays) {
  UpgradeLine::Rules rules = YardCapacity();
  rules.currency = Currency::Gems;
  rules.price = PriceList{{4, 6}};
  line.SetUp(yard, rules);
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::Done);
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::Done);
  EXPECT_EQ(line.Buy(), UpgradeLine::Purchase::TooExpensive);
  EXPECT_EQ(wallet->gems(), 0);
  EXPECT_EQ(wallet->gameCurrency(), 2000);
}

TEST_F(UpgradeLineTest, GoalsStandAroundTheLevel) {
  line.SetUp(yard, YardCapacity());
  const std::tuple<int, int, int, float, bool> cases[] = {{0, 0, 10, 0, false},
                                                          {9, 0, 10, 0.9f, false},
                                                          {10, 10, 20, 0, true},
                                                          {29, 20, 30, 0.9f, false},
                                                          {30, 20, 30, 1, false}};
  for (const auto& [level, previous, next, part, isAtGoal] : cases) {
    line.SetLevel(level);
    EXPECT_EQ(line.PreviousMilestone(), previous) << level;
    EXPECT_EQ(line.NextMilestone(), next) << level;
    EXPECT_FLOAT_EQ(line.MilestonePart(), part) << level;
    EXPECT_EQ(line.IsAtMilestone(), isAtGoal) << level;
  }
}

TEST_F(UpgradeLineTest, ACapWithoutEndHasOne) {
  UpgradeLine::Rules rules = YardCapacity();
  rules.cap = std::numeric_limits<int>::max();
  rules.milestones = {};
  line.SetUp(yard, rules);
  EXPECT_EQ(line.Cap(), 10'000);
}

TEST_F(UpgradeLineTest, ASavedLevelIsKeptWithinItsBounds) {
  const std::pair<const char*, int> cases[] = {{"7", 7}, {"-3", 0}, {"1000000000", 30}};
  for (const auto& [saved, level] : cases) {
    UpgradeLine read;
    // Saves may be read before or after the rules are known.
    EXPECT_TRUE(FromJsonText(read, saved, "save"));
    read.SetUp(yard, YardCapacity());
    EXPECT_EQ(read.Level(), level);
    EXPECT_TRUE(FromJsonText(read, saved, "save"));
    EXPECT_EQ(read.Level(), level);
  }
}

TEST_F(UpgradeLineTest, ALineWithAKeyStoresItself) {
  UpgradeLine::Rules rules = YardCapacity();
  rules.key = "DumpCurrentLevel_Capacity";
  line.SetUp(yard, rules);
  line.LevelUp();
  UpgradeLine again;
  again.SetUp(yard, rules);
  EXPECT_EQ(again.Level(), 1);
  AppStatic::DataSystem().ClearAll();
}

TEST_F(UpgradeLineTest, StandsInTheRegistryWhileItLives) {
  const Global_Data_Provider& registry = Global_Data_Provider::Get();
  {
    UpgradeLine other;
    other.SetUp(yard, YardCapacity());
    line.SetUp(yard, YardCapacity());
    EXPECT_EQ(registry.GetProperty("dumpyard_capacity_data_provider"), &other);
    EXPECT_EQ(registry.GetPropertyByScreen("DumpyardUpgradePanel").size(), 1u);
    other.SetLevel(5);
    EXPECT_EQ(registry.GetSumOfCurrentValueAndMaxOfUpgrades({0, 4}, {0, 1000}), std::pair(4, 30));
    EXPECT_EQ(registry.DumpData(), "1\tdumpyard_capacity_data_provider\t5\t30\n");
  }
  LogCapture log;
  EXPECT_EQ(registry.GetProperty("dumpyard_capacity_data_provider"), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

}  // namespace
