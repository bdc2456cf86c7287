/*
 * Tests the plumbing that modules and screens are built on: finding modules by type, actions that
 * wait for the game's start, milestones told once, a queue of popups and messages by name. Several
 * tests come back to one rule: an action, listener or popup that throws, or whose owner is gone,
 * must not keep the others from their turn.
 */
#include <gtest/gtest.h>

#include "core/App.h"
#include "core/EventManager.h"
#include "core/GameInitializeCallback.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "core/PriorityQueuePipeline.h"

namespace {

struct Depot : SingletonBaseController<Depot> {};
struct BigDepot : Depot {};
struct Panel : Component {};

struct ModuleTest : testing::Test {
  Engine engine{{}};
  Object& scene = engine.Scene();
};

TEST_F(ModuleTest, ModulesAreFoundByTypeHiddenOnesAndDerivedOnesToo) {
  scene.Add<App>();
  EXPECT_FALSE(App::GetModule<Depot>());
  const Ref<BigDepot> big = scene.Create<BigDepot>();
  big->Hide();
  EXPECT_EQ(App::GetModule<Depot>(), big);
  EXPECT_EQ(Depot::Instance(), big);
  const Ref<Depot> exact = scene.Create<Depot>();
  scene.Create<Depot>();
  LogCapture log;
  // With big gone, Instance has to look again and finds two depots: it takes the one made first
  // and logs that there are too many.
  big->Destroy();
  EXPECT_EQ(App::GetModule<Depot>(), exact);
  EXPECT_EQ(Depot::Instance(), exact);
  EXPECT_TRUE(log.Has("there should never be more than 1 singleton"));
}

TEST_F(ModuleTest, ASceneChangeBringsNewModulesAndFlagsStay) {
  engine.AddScene(1, "Game", [](Object& scene) { scene.Add<App>(), scene.Create<Depot>(); });
  engine.LoadScene(1);
  engine.RunFor(0.1f);
  const Ref<Depot> old = Depot::Instance();
  App::IsNewUser = true;
  App::PrepareForPrestigeSwitch();
  engine.LoadScene(1);
  engine.RunFor(0.1f);
  // The reference notices that its module went with the old scene.
  EXPECT_FALSE(old);
  EXPECT_TRUE(Depot::Instance());
  EXPECT_TRUE(App::IsNewUser);
  EXPECT_FALSE(App::IsPrestigeLevelSwitching);
}

TEST_F(ModuleTest, ActionsWaitForTheGameAndABrokenOneCostsOnlyItself) {
  const Ref<Panel> owner = scene.Create<Panel>(), gone = scene.Create<Panel>();
  GameInitializeCallback start;
  std::string order;
  start.CallOrAddToGameInitListIfNotInitialize(owner.Get(), [&] {
    order += 'a';
    // Asked for while the queue is being worked off, this runs ahead of c, which was queued before
    // it: abc.
    start.CallOrAddToGameInitListIfNotInitialize(owner.Get(), [&] { order += 'b'; });
  });
  start.CallOrAddToGameInitListIfNotInitialize(gone.Get(), [&] { order += 'x'; });
  start.CallOrAddToGameInitListIfNotInitialize(owner.Get(), [] { throw std::runtime_error("no town"); });
  start.CallOrAddToGameInitListIfNotInitialize(owner.Get(), [&] { order += 'c'; });
  gone->Destroy();
  LogCapture log;
  start.TriggerEvent();
  EXPECT_EQ(order, "abc");
  EXPECT_TRUE(log.Has("Game Init error : "));
}

TEST_F(ModuleTest, MilestonesAreToldOnce) {
  const Ref<Panel> owner = scene.Create<Panel>();
  using OneTime = OneTimeTriggerPointsManager;
  int heard = 0, group = 0;
  OneTime::AddListener("dump", owner.Get(), [](const std::string&) { throw std::runtime_error("broken"); });
  // Contains is already true while the listeners are told, so heard becomes 1. The listener before
  // this one throws and must not keep it from hearing.
  OneTime::AddListener("dump", owner.Get(), [&](const std::string& id) { heard += OneTime::Contains(id); });
  OneTime::MultiTriggerListener both(owner.Get(), {"dump", "power"}, [&] { ++group; });
  both.StartListen();
  LogCapture log;
  OneTime::FireTrigger("dump");
  OneTime::FireTrigger("dump");
  EXPECT_EQ(heard, 1);
  EXPECT_TRUE(log.Has("Trigger will executed only onetime id : dump"));
  EXPECT_EQ(group, 0);
  OneTime::FireTrigger("power");
  EXPECT_EQ(group, 1);
  // Both milestones have fired, so starting again calls back at once.
  both.StartListen();
  EXPECT_EQ(group, 2);
  auto left =
      std::make_unique<OneTime::MultiTriggerListener>(owner.Get(), std::vector<std::string>{"farm"}, [&] { ++group; });
  // Added before left starts to listen, so it is told first and destroys left in the middle of the
  // same trigger.
  OneTime::AddListener("farm", owner.Get(), [&](const std::string&) { left.reset(); });
  left->StartListen();
  OneTime::FireTrigger("farm");
  EXPECT_EQ(group, 2) << "who left meanwhile isn't called";
  OneTime::Reset();
  EXPECT_FALSE(OneTime::Contains("dump"));
}

TEST_F(ModuleTest, PopupsTakeTurnsByRank) {
  PriorityQueuePipeline pipeline;
  std::string order;
  PriorityQueuePipeline::Item shown;
  const auto add = [&](char name, int rank) {
    const PriorityQueuePipeline::Item item = pipeline.GetNewQueueItem();
    item->rank = rank;
    item->onStart = [&, name](const PriorityQueuePipeline::Item& own) {
      order += name;
      if (name == '!') throw std::runtime_error("no screen");
      shown = own;
    };
    item->AddToQueue();
  };
  // Lower ranks come first, and equal ranks in the order they were added: a, b, !, c, d.
  add('d', 100), add('b', 0), add('!', 0), add('c', 0), add('a', -1000);
  EXPECT_EQ(order, "");
  pipeline.StartPipeline(true);
  EXPECT_EQ(order, "a");
  add('0', -2000);
  EXPECT_EQ(order, "a");
  shown->End();
  // Ending a starts 0, which sets shown, so this second End ends 0 and b follows.
  shown->End();
  EXPECT_EQ(order, "a0b");
  // The last popup goes without ending its turn, and the next item in the queue throws: the one behind it comes all the
  // same.
  shown = nullptr;
  LogCapture log;
  pipeline.CheckAndExecute();
  EXPECT_EQ(order, "a0b!c");
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST_F(ModuleTest, MessagesByNameReachTheirListeners) {
  struct Tons : EventListenerArgsDefault {
    int tons = 7;
  };
  const Ref<Panel> a = scene.Create<Panel>(), b = scene.Create<Panel>();
  int sum = 0;
  // Casting to a reference throws if a message brings another type.
  const auto listen = [&](const EventListenerArgsDefault& args) { sum += dynamic_cast<const Tons&>(args).tons; };
  EventManager::RegisterListener("bin", a.Get(), listen);
  EventManager::RegisterListener("bin", b.Get(), listen);
  EventManager::Notify("bin", Tons());
  EXPECT_EQ(sum, 14);
  // Just b still listens, so the sum grows by 7 to 21.
  EventManager::RemoveListener(a.Get());
  EventManager::Notify("bin", Tons());
  EventManager::Notify("nobody");
  EXPECT_EQ(sum, 21);
}

}  // namespace
