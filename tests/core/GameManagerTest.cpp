/*
 * Tests how a chapter's modules are started, what a failing one costs, and a few duties of
 * GameManager such as the offer after adverts and parts falling into place. The test modules write
 * into a shared string at each step, lower case for PreInit, upper case for Init and a dot for
 * DelayInit, so that a whole start can be compared with one string. Start builds the scene and
 * runs its first moments; the tests then run the engine on.
 */
#include <gtest/gtest.h>

#include "core/App.h"
#include "core/GameManager.h"
#include "core/TriggerPointsManager.h"
#include "engine/Model.h"
#include "progression/PrestigeHandler.h"

// What the modules below did, in order.
static std::string order;

struct TestModule : Component, IDataInitialize {
  explicit TestModule(char name) : name(name) {}
  void PreInit() override { order += name; }
  void Init() override { order += char(std::toupper(name)); }
  const char name;
};
struct TestYard : TestModule {
  TestYard() : TestModule('y') {}
};
struct TestBroken : TestModule {
  TestBroken() : TestModule('b') {}
  // Leaves no b in the order, though Init still writes its B later.
  void PreInit() override { throw std::runtime_error("no data"); }
};
struct TestSleeper : TestModule {
  TestSleeper() : TestModule('s') {}
  bool IsInitDone() override { return false; }
};
struct TestFarm : TestModule, IDelayDataInitialize {
  TestFarm() : TestModule('f') {}
  void DelayInit() override {
    order += '.';
    throw std::runtime_error("no guests");
  }
};

struct GameManagerTest : testing::Test {
  void Start(const std::vector<GameInitFlowData::Module>& modules) {
    order.clear();
    PrestigeHandler::SetCurrentPrestigeLevel(0);
    // The scene is built when it is loaded, and again by a further LoadScene(1), so modules is
    // captured by value. GameManager comes last, when the modules it starts exist.
    engine.AddScene(1, "Game", [modules](Object& scene) {
      scene.Add<App>();
      scene.Create<TestFarm>()->Hide();
      scene.Create<TestSleeper>();
      scene.Create<TestBroken>();
      scene.Create<TestYard>();
      scene.Create<GameManager>(GameInitFlowData{modules});
    });
    engine.LoadScene(1);
    engine.RunFor(0.05f);
  }
  Engine engine{{}};
  LogCapture log;
};

TEST_F(GameManagerTest, ModulesStartInTheOrderOfTheChaptersList) {
  Start({{"TestYard"}, {"TestMissing"}, {"TestFarm"}, {"TestSleeper", 2}});
  EXPECT_EQ(order, "yf");
  EXPECT_TRUE(log.Has("starts TestMissing, but the scene has no such module"));
  EXPECT_TRUE(log.Has("TestBroken never starts"));
  std::string moment;
  // Asked for before the start is over, so it waits. It runs after the Inits and before DelayInit,
  // hence yfYF without the dot.
  GameManager::CallOrAddToGameInitListIfNotInitialize(GameManager::Instance().Get(), [&] { moment = order; });
  EXPECT_FALSE(App::IsGameInitialized);
  engine.RunFor(1);
  EXPECT_TRUE(App::IsGameInitialized);
  EXPECT_EQ(moment, "yfYF");
  engine.RunFor(1.2f);
  EXPECT_EQ(order, "yfYF.");
  EXPECT_EQ(log.Count(LogLevel::Error), 3);
  EXPECT_TRUE(App::MaySave(*App::Instance()->GetController<TestFarm>())) << "it came up before";
}

TEST_F(GameManagerTest, AModuleThatFailsCostsOnlyItself) {
  Start({{"TestBroken"}, {"TestSleeper"}, {"TestYard"}});
  engine.RunFor(9);
  // The sleeper holds up the modules behind it until the game stops waiting for it, somewhere
  // between 9 and 12 seconds in. Then come y and the Inits in the list's order.
  EXPECT_EQ(order, "s");
  engine.RunFor(3);
  EXPECT_EQ(order, "syBSY");
  EXPECT_TRUE(App::IsGameInitialized);
  const Ref<App> app = App::Instance();
  EXPECT_FALSE(App::MaySave(*app->GetController<TestBroken>()));
  EXPECT_FALSE(App::MaySave(*app->GetController<TestBroken>()->Create<TestModule>('p'))) << "its parts know no more";
  EXPECT_FALSE(App::MaySave(*app->GetController<TestSleeper>()));
  EXPECT_TRUE(App::MaySave(*app->GetController<TestYard>()));
}

TEST_F(GameManagerTest, TheFirstSessionIsToldFromTheLaterOnes) {
  std::string told;
  // Belongs to the process and not to a scene, so it still listens after the second LoadScene.
  TriggerPointsManager::AddListener(&engine.Process(), [&](const std::string& id) { told += id + ' '; });
  Start({});
  engine.RunFor(2);
  engine.LoadScene(1);
  engine.RunFor(2);
  EXPECT_EQ(told, "login first_session login session_start ");
}

TEST_F(GameManagerTest, EveryThirdInterstitialLeadsToTheOfferToPlayWithoutThem) {
  Start({});
  engine.RunFor(2);
  std::vector<int> offered;
  int closed = 0;
  GameManager::Instance()->showRemoveAdView = [&](const PriorityQueuePipeline::Item& item) {
    // The count is raised before the advert closes, so it is the number of the advert that led to
    // the offer.
    offered.push_back(closed);
    item->End();
  };
  while (++closed <= 10) Adverts::Get().onClosed.Raise(AdvertUnit::Interstitial);
  EXPECT_EQ(offered, (std::vector{1, 3, 6, 9}));
}

TEST_F(GameManagerTest, ANewPartFallsIntoItsPlaceAndTheTownCanBeSwitchedOff) {
  Object& scene = engine.Scene();
  const Ref<GameManager> manager = scene.Create<GameManager>(GameInitFlowData());
  const Ref<Model> roof = scene.Create<Model>("tree");
  roof->Hide();
  roof->SetPosition({3, 1, 0});
  bool isDone = false;
  manager->UpgradePart(roof, [&] { isDone = true; });
  EXPECT_GT(roof->Position().y, 50);
  engine.RunFor(0.4f);
  EXPECT_EQ(roof->Position(), (Vec3{3, 1, 0}));
  EXPECT_TRUE(isDone);

  const Ref<Camera> camera = scene.Create<Camera>();
  manager->DisableAllComponent();
  // Disabling twice must not take two enables to undo.
  manager->DisableAllComponent();
  EXPECT_FALSE(Camera::Active());
  manager->EnableAllComponent();
  EXPECT_EQ(Camera::Active(), camera);
}
