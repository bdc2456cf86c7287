#include <gtest/gtest.h>

#include "core/AnvraCrypto.h"
#include "core/BiMap.h"
#include "core/CommandManager.h"
#include "core/GameViewController.h"
#include "core/SceneBehaviours.h"
#include "core/SplineFollowers.h"
#include "core/SpriteAnimator.h"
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

struct SceneBehavioursTest : testing::Test {
  Engine engine{{}};
  Object& scene = engine.Scene();
  LogCapture log;
};

TEST_F(SceneBehavioursTest, ThingsHideAfterFiveSeconds) {
  const Ref<DisableAfterDelay> hint = scene.Create<DisableAfterDelay>();
  engine.RunFor(4);
  hint->Hide(), hint->Show();
  engine.RunFor(4);
  EXPECT_TRUE(hint->IsShown());
  engine.RunFor(1.1f);
  EXPECT_FALSE(hint->IsShown());
}

TEST_F(SceneBehavioursTest, KeysFindTheirThingWhileItExists) {
  scene.Create<UniqueGameObject>("gate");
  const Ref<Object> gate = UniqueGameObject::Get("gate");
  ASSERT_TRUE(gate);
  gate->Destroy();
  EXPECT_FALSE(UniqueGameObject::Get("gate"));
}

TEST_F(SceneBehavioursTest, IconsFollowEachOther) {
  const std::vector<SpriteAnimator::Animation> animations{{"wave", 4, 1, {"a", "b"}}, {"nod", 4, 0, {"c", "d"}}};
  const Ref<Image> image = scene.Create<Image>();
  const Ref<SpriteAnimator> animator = image->Add<SpriteAnimator>(animations, "wave");
  engine.RunFor(0.3f);
  EXPECT_EQ(animator->CurrentFrame(), 1);
  engine.RunFor(1);
  EXPECT_EQ(animator->CurrentFrame(), 1) << "it rests at the end of each pass";
  engine.RunFor(0.3f);
  EXPECT_EQ(animator->CurrentFrame(), 0);
  animator->Play("nod", false);
  engine.RunFor(0.6f);
  EXPECT_FALSE(animator->IsPlaying());
}

TEST_F(SceneBehavioursTest, FollowersChangeTheirWay) {
  const Vec3 a{0, 0, 0}, b{10, 0, 0}, c{10, 0, 10};
  const Spline first(std::array{a, b}), second(std::array{b, c});
  const Ref<Follower> slow = scene.Create<Follower>();
  slow->Add<MultiSplineFollower>(std::vector<MultiSplineFollower::SplineData>{{first, 0, 0.5f}, {second, 0.5f, 1}});
  const Ref<Follower> fast = scene.Create<Follower>(10);
  const auto round = fast->Add<RuntimeSplineChangeFollower>(std::vector{first, second});
  engine.RunFor(2.6f);
  EXPECT_NEAR(slow->Position().x, 5, 0.2f);
  EXPECT_EQ(round->Current(), 0);
  engine.RunFor(5);
  EXPECT_NEAR(slow->Position().z, 5, 0.2f);
}
