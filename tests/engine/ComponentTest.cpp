#include <gtest/gtest.h>

#include "engine/Component.h"
#include "engine/Engine.h"

namespace {

std::vector<std::string> told;

struct Teller : Component {
  explicit Teller(std::string name) : name(std::move(name)) {}
  void OnCreate() override { Tell("create"); }
  void OnEnable() override { Tell("enable"); }
  void OnDisable() override { Tell("disable"); }
  void OnFirstFrame() override { Tell("first"); }
  void OnFrame() override { Tell("frame"); }
  void OnLateFrame() override { Tell("late"); }
  void OnPause(bool paused) override { Tell(paused ? "pause" : "resume"); }
  void OnDestroy() override { Tell("destroy"); }
  void Tell(const std::string& what) { told.push_back(name + " " + what); }
  std::string name;
};

class ComponentTest : public testing::Test {
 protected:
  ComponentTest() { told.clear(); }
  using Lines = std::vector<std::string>;
  Lines Told() { return std::exchange(told, {}); }
  Engine engine{{}};
  Object& scene = engine.Scene();
};

TEST_F(ComponentTest, HooksComeInTheirOrder) {
  Ref<Teller> a = scene.Create<Teller>("a");
  EXPECT_EQ(Told(), (Lines{"a create", "a enable"}));
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"a first"}));
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"a frame", "a late"}));
  a->Hide();
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"a disable"}));
  a->Show();
  engine.Frame(0.1f);
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"a enable", "a frame", "a late"}));
  a->Destroy();
  EXPECT_EQ(Told(), (Lines{"a disable", "a destroy"}));
  EXPECT_FALSE(a);
  EXPECT_THROW(a->Tell("gone"), std::runtime_error);
}

TEST_F(ComponentTest, HiddenThingsAreCreatedButWaitToBeShown) {
  Object& group = scene.CreateChild("group");
  group.Hide();
  group.Create<Teller>("a");
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"a create"}));
  EXPECT_TRUE(scene.FindBelow<Teller>());
  group.Show();
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"a enable", "a first"}));
}

TEST_F(ComponentTest, SceneStandsWholeBeforeItsFirstHook) {
  struct Looker : Component {
    void OnCreate() override { told.push_back(object->Parent()->FindBelow<Teller>() ? "found" : "missing"); }
  };
  engine.AddScene(0, "first", [](Object& built) { built.Create<Teller>("old"); });
  engine.AddScene(1, "second", [](Object& built) {
    built.Create<Looker>();
    built.Create<Teller>("new");
  });
  engine.LoadScene(0);
  engine.Frame(0.1f);
  Told();
  engine.LoadScene("second");
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"old first", "old disable", "old destroy", "found", "new create", "new enable"}));
  EXPECT_THROW(engine.LoadScene("third"), std::invalid_argument);
  engine.Frame(0.1f);
  EXPECT_EQ(engine.SceneName(), "second");
}

TEST_F(ComponentTest, HalfASceneIsNeverPlayed) {
  engine.AddScene(0, "half", [](Object& built) {
    built.Create<Teller>("half");
    throw std::runtime_error("the town is missing");
  });
  const Ref<Teller> old = scene.Create<Teller>("old");
  Told();
  engine.LoadScene(0);
  EXPECT_THROW(engine.Frame(0.1f), std::runtime_error);
  EXPECT_EQ(Told(), (Lines{"old first"}));
  EXPECT_TRUE(old);
  scene.Create<Teller>("new");
  EXPECT_EQ(Told(), (Lines{"new create", "new enable"}));
}

TEST_F(ComponentTest, PoseFollowsParents) {
  Object& a = scene.CreateChild("a");
  Object& b = a.CreateChild("b");
  a.SetLocalPosition({10, 0, 0});
  a.SetLocalTurn({0, 90, 0});
  b.SetLocalPosition({0, 0, 5});
  EXPECT_NEAR(b.Position().x, 15, 1e-4);
  b.SetParent(scene);
  EXPECT_NEAR(b.LocalPosition().x, 15, 1e-4);
  EXPECT_NEAR(b.LocalTurn().y, 90, 1e-3);
}

TEST_F(ComponentTest, RoutinesWaitAndEndWithTheirOwner) {
  struct Walker : Component {
    Routine Inner() {
      co_await GameSeconds(0.25f);
      told.push_back("inner");
    }
    Routine Walk() {
      told.push_back("start");
      co_await Frames(1);
      told.push_back("one frame");
      co_await Inner();
      co_await Until([&] { return isReady; });
      told.push_back("ready");
      co_await Animate(this, 0, 1, 0.2f, [](float) {});
      told.push_back("tweened");
      Destroy();
      co_await Frames(1);
      told.push_back("never");
    }
    bool isReady = false;
  };
  Ref<Walker> walker = scene.Create<Walker>();
  walker->Start(walker->Walk());
  EXPECT_EQ(Told(), (Lines{"start"}));
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"one frame"}));
  for (int i = 0; i < 5; ++i) engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"inner"}));
  walker->isReady = true;
  engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"ready"}));
  for (int i = 0; i < 5; ++i) engine.Frame(0.1f);
  EXPECT_EQ(Told(), (Lines{"tweened"}));
  EXPECT_FALSE(walker);
  EXPECT_EQ(Routines::Count(), 0u);
}

TEST_F(ComponentTest, FailuresCostOnlyThemselves) {
  struct Failing : Component {
    void OnFrame() override { throw std::runtime_error("broken"); }
  };
  scene.Create<Failing>();
  Ref<Teller> good = scene.Create<Teller>("good");
  Event<int> event;
  event.Add(*&good.operator->()->object, [](int) { throw std::runtime_error("broken"); });
  event.Add(good.Get(), [](int value) { told.push_back(std::to_string(value)); });
  engine.Frame(0.1f);
  Told();
  engine.Frame(0.1f);
  event.Raise(7);
  EXPECT_EQ(Told(), (Lines{"good frame", "good late", "7"}));
  good->Destroy();
  event.Raise(8);
  EXPECT_TRUE(Told().size() == 2 && event.IsEmpty());
}

TEST_F(ComponentTest, RepeatingCallsKeepTheirRate) {
  Ref<Teller> owner = scene.Create<Teller>("owner");
  int calls = 0, late = 0;
  owner->Every(Clock::Game, 0, 0.05f, [&] { ++calls; });
  Tween after = owner->After(Clock::Real, 0.25f, [&] { ++late; });
  Time::SetScale(2);
  for (int i = 0; i < 11; ++i) engine.Frame(0.1f);
  EXPECT_EQ(calls, 45);
  EXPECT_EQ(late, 1);
  EXPECT_FALSE(after.IsRunning());

  int last = 0;
  owner->Every(Clock::Real, 0.05f, 0.05f, [&] { ++last, owner->Destroy(); });
  for (int i = 0; i < 3; ++i) engine.Frame(0.1f);
  EXPECT_EQ(last, 1) << "none after the owner's end";
}

}  // namespace
