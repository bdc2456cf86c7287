#include <gtest/gtest.h>

#include "economy/UpgradeLine.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "toolbox/AnvraCrypto.h"
#include "toolbox/BiMap.h"
#include "toolbox/CommandManager.h"
#include "toolbox/Constants.h"
#include "toolbox/ExtensionMethods.h"
#include "toolbox/GamePersistentData.h"
#include "toolbox/GameViewController.h"
#include "toolbox/LocalizationController.h"
#include "toolbox/MyReflectionUtility.h"
#include "toolbox/SceneBehaviours.h"
#include "toolbox/SplineFollowers.h"
#include "toolbox/SpriteAnimator.h"
#include "toolbox/StringBuilderToCSV.h"
#include "toolbox/ValueProvider.h"

TEST(ValueProvider, GivesTheValueOfTheFirstConditionThatHolds) {
  const auto value = [](double x) {
    IntValueProviderScriptable provider;
    FromJsonText(provider, R"({"valueOptions": [{"conditionalExpression": "x >", "value": 1},
                                                {"conditionalExpression": "x * 2", "value": 2},
                                                {"conditionalExpression": "y > 0", "value": 3},
                                                {"conditionalExpression": "x > 5", "value": 10},
                                                {"conditionalExpression": "!(x == 4) && (x + 1) / 2 > 1", "value": 20}]})",
                 "a provider");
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
  table.AddRow(StringBuilderToCSV::Row{{{"", "Gems"}, {"", "1.0"}, {"", "1.5"}, {"", "wide"}}});
  const StringBuilderToCSV::Row& wide = table.GetRows()[2];
  EXPECT_EQ(wide.GetValue(0).GetAsEnum<Currency>(), Currency::Gems);
  EXPECT_EQ(wide.GetValue(1).GetAsInt(), 1);
  EXPECT_EQ(wide.GetValue(2).GetAsInt(), 0);
  EXPECT_EQ(table.ToString(), "name;;open;\nYard;1,000;YES;\nGems;1.0;1.5;wide\n");
  EXPECT_EQ(row.GetValue("other"), nullptr);
}

TEST(StringBuilderToCSV, ReadsNumbersAndDatesAsPeopleWriteThem) {
  for (const auto& [text, wanted] : std::vector<std::pair<std::string, double>>{{" 1,000.5 ", 1000.5},
                                                                                {"(5)", -5},
                                                                                {"5-", -5},
                                                                                {"+5", 5},
                                                                                {"-¤2", -2},
                                                                                {"1e3", 1000},
                                                                                {"0x10", 0},
                                                                                {"5 t", 0}}) {
    EXPECT_EQ((StringBuilderToCSV::Cell{"", text}.GetAsFloat()), wanted) << text;
  }
  for (const char* text : {"2026-12-31T00:00:00Z", "2026-12-31", " 12/31/2026 00:00:00"}) {
    EXPECT_EQ((StringBuilderToCSV::Cell{"", text}.GetAsDate()), 1798675200) << text;
  }
  EXPECT_FALSE((StringBuilderToCSV::Cell{"", "soon"}.GetAsDate()));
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
  EXPECT_EQ(GameViewController::Views()[0]->gameViewID, (GameViewID{"store", 0}));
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
  UniqueGameObject::Add("exit", gate);
  EXPECT_THROW(UniqueGameObject::Add("gate", gate), std::invalid_argument);
  gate->Destroy();
  EXPECT_TRUE(UniqueGameObject::Mapping().empty());
  EXPECT_FALSE(UniqueGameObject::Get("gate"));
}

TEST_F(SceneBehavioursTest, DragsMoveACamera) {
  const Ref<CameraDrag> drag = scene.Create<CameraDrag>(60);
  const Ref<CameraTouchMovement> slide = scene.Create<CameraTouchMovement>(60);
  engine.RunFor(0.1f);
  Input::TouchDown(0, {500, 500});
  engine.Frame(1.0f / 60);
  Input::TouchMove(0, {500 + float(Screen::Width()) / 2, 500});
  engine.Frame(1.0f / 60);
  EXPECT_NEAR(drag->Position().x, -float(Screen::Width()) / 2, 0.1f);
  EXPECT_NEAR(slide->Position().x, -0.5f, 0.001f);
  Input::TouchUp(0, {});
}

TEST_F(SceneBehavioursTest, ASoundIsMutedOutOfSight) {
  const Ref<Camera> camera = scene.Create<Camera>();
  const Ref<VisibilityState> bell = scene.Create<VisibilityState>();
  std::string seen;
  bell->onVisible.Add(bell.Get(), [&] { seen += '+'; });
  bell->onInVisible.Add(bell.Get(), [&] { seen += '-'; });
  bell->SetPosition(camera->ToGround({float(Screen::Width()) / 2, float(Screen::Height()) / 2}));
  engine.RunFor(0.1f);
  bell->SetPosition({100000, 0, 0});
  engine.RunFor(0.1f);
  camera->Hide();
  bell->SetPosition({});
  engine.RunFor(0.1f);
  EXPECT_EQ(seen, "-");
  camera->Show();
  bell->SetPosition(camera->ToGround({float(Screen::Width()) / 2, float(Screen::Height()) + 10}));
  engine.RunFor(0.1f);
  EXPECT_EQ(seen, "-");
  bell->Add<Model>("tree");
  engine.RunFor(0.1f);
  EXPECT_EQ(seen, "-+") << "its top is on the screen";
}

TEST_F(SceneBehavioursTest, ThingsShakeAndComeToRest) {
  const Ref<Image> chest = scene.Create<Image>("chest");
  TransformExtensions::ShakeObject(chest, 1, 20, 10, 30);
  float farthest = 0;
  for (int i = 0; i < 55; ++i) {
    engine.Frame(1.0f / 60);
    farthest = std::max(farthest, chest->object->LocalPosition().Length());
  }
  EXPECT_GT(farthest, 10);
  EXPECT_LE(farthest, 20.1f);
  engine.RunFor(0.2f);
  EXPECT_EQ(chest->object->LocalPosition(), Vec3());
}

TEST_F(SceneBehavioursTest, ThingsTurnTheShortWay) {
  const Ref<Image> arrow = scene.Create<Image>("chest");
  arrow->object->SetLocalTurn({0, 350, 0});
  ExtensionMethods::QuaternionTweenLocal(arrow, {0, 10, 0}, 1);
  engine.RunFor(0.5f);
  EXPECT_NEAR(arrow->object->LocalTurn().y, 365, 6);
}

TEST_F(SceneBehavioursTest, AListGoesToTheChildThatIsAskedFor) {
  const Ref<Scroll> list = Ui::Root(Layer::Panels).Create<Scroll>();
  list->At({0.5f, 0.5f}, {}, {400, 500});
  const Ref<Column> column = list->Create<Column>(0);
  Ref<Image> wanted;
  for (int i = 0; i < 20; ++i) {
    const Ref<Image> row = column->Create<Image>("cash", Vec2{100, 100});
    if (i == 7) wanted = row;
  }
  engine.RunFor(0.1f);
  ExtensionMethod::ScrollRectSnap(*list, *wanted);
  EXPECT_NEAR(list->Position(), 700, 1);
  ExtensionMethod::ScrollRectSnap(*list, *wanted, -50);
  EXPECT_NEAR(list->Position(), 650, 1);
}

TEST_F(SceneBehavioursTest, PartsAreFoundByTheirId) {
  const Ref<Image> crane = scene.Create<Image>("crane");
  scene.Create<ComponentGetter>(Constants::scrapYardLoaderDirector, crane->object);
  const Ref<ComponentGetter> getter = scene.FindBelow<ComponentGetter>();
  EXPECT_EQ(getter->componentID, "loader_director");
  EXPECT_EQ(getter->GetComponentWithID<Image>(), crane);
  EXPECT_FALSE(getter->GetComponentWithID<Camera>());
  EXPECT_TRUE(log.Has("Id Not found for animator Get - id is -> loader_director"));
}

TEST_F(SceneBehavioursTest, TextsLieInAFileOfTheirOwn) {
  GamePersistentData::db().savedData["friend"] = "Orvo";
  GamePersistentData::db().Save();
  const FileBasedSavingMechanism<std::map<std::string, std::string>> again({"GamePersistentData"});
  EXPECT_EQ(again.savedData.at("friend"), "Orvo");
}

TEST_F(SceneBehavioursTest, AnotherLanguageIsTold) {
  const Ref<Image> sign = scene.Create<Image>();
  const std::string before = Texts::Selected().code;
  int told = 0;
  LocalizationController::onLanguageChanged().Add(sign.Get(), [&] { ++told; });
  Texts::Select(before == "de" ? "en" : "de");
  Texts::Select(before);
  EXPECT_EQ(told, 2);
}

TEST_F(SceneBehavioursTest, IconsFollowEachOther) {
  const std::vector<SpriteAnimator::Animation> animations{
      {"wave", 4, 1, {"a", "b"}}, {"nod", 4, 0, {"c", "d"}}, {"rest"}};
  const Ref<Image> image = scene.Create<Image>();
  const Ref<SpriteAnimator> animator = image->Add<SpriteAnimator>(animations, "wave");
  engine.RunFor(0.3f);
  EXPECT_EQ(animator->CurrentFrame(), 1);
  engine.RunFor(1);
  EXPECT_EQ(animator->CurrentFrame(), 1) << "it rests at the end of each pass";
  engine.RunFor(0.3f);
  EXPECT_EQ(animator->CurrentFrame(), 0);
  animator->FlipTo(-2);
  EXPECT_EQ(animator->GetFacing(), -1);
  animator->Play("nod", false);
  engine.RunFor(0.6f);
  EXPECT_FALSE(animator->IsPlaying());
  animator->Play("wave");
  animator->Play("rest");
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
  const auto overlapping = scene.Create<Follower>()->Add<MultiSplineFollower>(
      std::vector<MultiSplineFollower::SplineData>{{first, 0, 0.6f}, {second, 0.5f, 1}});
  for (const auto& [part, way] : std::vector<std::pair<float, int>>{{0.55f, 1}, {0.56f, 1}, {0.4f, 0}}) {
    overlapping->ManualUpdate(part);
    EXPECT_EQ(overlapping->CurrentSpline(), way);
  }
  engine.RunFor(5);
  EXPECT_NEAR(slow->Position().z, 5, 0.2f);
}

TEST(CommandManager, RunsOneAfterTheOther) {
  Engine engine{{}};
  LogCapture log;
  static std::string order;
  order.clear();
  struct Slow : ICommandSequenceExecute {
    void Execute() override { order += 's'; }
  };
  MyReflectionUtility::Register<Slow, ICommandSequenceExecute>("Slow");
  const auto first = std::make_shared<Slow>(), withdrawn = std::make_shared<Slow>();
  CommandManager::FireCommand(first);
  CommandManager::FireCommand(withdrawn);
  withdrawn->ReleaseResources();
  DynamicCommandListController list({"Slow", "Missing"});
  list.Execute();
  EXPECT_EQ(order, "s");
  first->ReleaseResources();
  first->ReleaseResources();
  EXPECT_EQ(order, "ss");
  EXPECT_FALSE(list.IsDone());
  CommandManager::Clear();
  DynamicCommandListController none({});
  none.Execute();
  EXPECT_TRUE(none.IsDone());
  EXPECT_FALSE(CommandManager::IsBusy());
  CommandManager::FireCommand(first);
  CommandManager::FireCommand(first);
  first->ReleaseResources();
  EXPECT_EQ(order, "ssss") << "one command may wait twice";
}

TEST(MyJsonUtility, WritesWhatItReads) {
  EXPECT_EQ(MyJsonUtility::encode(MyJsonUtility::decode("{ \"tons\": [1, 2.5] }")), R"({"tons":[1,2.5]})");
}
