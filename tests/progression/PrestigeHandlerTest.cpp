#include <gtest/gtest.h>

#include "economy/PrestigeLevelData.h"
#include "progression/PrestigeHandler.h"
#include "save/ScopeExtensions.h"
#include "services/AnalyticsTimer.h"

struct PrestigeTest : testing::Test {
  Engine engine{{}};
  LogCapture log;
};

TEST_F(PrestigeTest, EachChapterHasItsOwnLimits) {
  EXPECT_EQ(PrestigeHandler::GetCurrentPrestigeLevel(), GamePrestigeLevel::Prestige_1);
  const int first = PrestigeHandler::currentPrestigeData().GetTruckMaxMultiplier(TruckModel::Type1);
  PrestigeHandler::SetCurrentPrestigeLevel(9);
  EXPECT_EQ(PrestigeHandler::GetCurrentPrestigeLevel(), PrestigeHandler::GetLastPrestigeLevel());
  EXPECT_GT(PrestigeHandler::currentPrestigeData().GetTruckMaxMultiplier(TruckModel::Type1), first);
  EXPECT_EQ(PrestigeHandler::currentPrestigeData().GetTruckMaxMultiplier(TruckModel::FireFighter), 1);
  EXPECT_EQ(PrestigeHandler::currentPrestigeData().earningMulti_Stages.GetStageEarningMultiplier(StageType::None), 1);
  PrestigeHandler::SetCurrentPrestigeLevel(-5);
  EXPECT_EQ(PrestigeHandler::CurrentPrestigeLevel(), 0);
}

TEST_F(PrestigeTest, RemembersWhenAChapterBeganAndEnded) {
  AnalyticsTimer::Init();
  const Ref<PrestigeHandler> chapters = engine.Scene().Create<PrestigeHandler>();
  chapters->PreInit();
  PrestigeRelatedData ended;
  chapters->onPrestigeCompletedEvent.Add(chapters.Get(), [&](const PrestigeRelatedData& data) { ended = data; });
  chapters->OnPrestigeComplete();
  EXPECT_EQ(log.Count(LogLevel::Error), 1) << "it never began";
  engine.RunFor(3.5f);
  chapters->Init();
  engine.RunFor(5);
  chapters->Init();
  chapters->OnPrestigeComplete();
  EXPECT_EQ(ended.unlockTime, 3);
  EXPECT_EQ(ended.completedTime, 8);
  EXPECT_EQ(ended.gameBootCountWhenUnlocked, 1);
}

TEST_F(PrestigeTest, PartsOfTheSceneBelongToChapters) {
  const Ref<PrestigeHandler> chapters = engine.Scene().Create<PrestigeHandler>();
  const auto add = [&](std::vector<Ref<Object>>& list, const char* name) {
    list.push_back(&engine.Scene().CreateChild(name));
  };
  add(chapters->pre_1_object, "1");
  add(chapters->pre_2_object, "2");
  add(chapters->pre_3_object_ObjectToDisable, "-");
  add(chapters->pre_3_object, "3");
  const auto shown = [&](int level) {
    PrestigeHandler::SetCurrentPrestigeLevel(level);
    chapters->Init();
    std::string names;
    for (const Object* object : engine.Scene().Children()) {
      if (object->IsShown() && object->name.size() == 1) names += object->name;
    }
    return names;
  };
  EXPECT_EQ(shown(0), "1-");
  EXPECT_EQ(shown(1), "2-");
  EXPECT_EQ(shown(2), "23");
  EXPECT_EQ(shown(3), "23");
  EXPECT_STREQ(PrestigeLevelMissingException(GamePrestigeLevel::Prestige_3).what(),
               "Code is not define for prestige level : Prestige_3");
}
