#include "economy/DataStructure.h"
#include "engine/Content.h"
#include "engine/Texts.h"
#include "missions/MissionData.h"
#include "missions/MissionEventHandler.h"
#include "missions/MissionHandler.h"
#include "town/NewTruckHandler.h"
#include "town/TownTest.h"

using namespace Missions;

// Whatever the data asks for must be there, in every language, or a chapter could stop there.
TEST(MissionsDataTest, EveryMissionCanBeReadAndPaid) {
  Engine engine{{}};
  LogCapture log;
  std::set<std::string> ids;
  for (const int chapter : {0, 1, 2, 3}) {
    if (!Content::Exists(fmt::format("missions/mission_data_prestige_{}", chapter + 1))) continue;
    const MissionController missions = LoadMissions(chapter);
    EXPECT_EQ(missions.GetAllMissionsCount(), (std::array{25, 50, 100, 200})[size_t(chapter)]);
    for (const MissionPackModel& pack : missions.packs) {
      EXPECT_FALSE(pack.rewardModel.empty());
      EXPECT_EQ(pack.missionModels.size(), 5u);
      for (const auto& mission : pack.missionModels) {
        const MissionTaskModel& task = mission->missionTaskModel;
        EXPECT_TRUE(ids.insert(task.localId).second) << task.localId;
        EXPECT_EQ(mission->rewardModel.rewardType(), RewardType::CASH) << task.localId;
        EXPECT_TRUE(Content::Exists("texts/en/missions") && Texts::Has("missions", task.text)) << task.text;
        EXPECT_TRUE(std::filesystem::exists(Content::Folder() / "icons" / (task.icon + ".svg"))) << task.icon;
      }
    }
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0u);
}

struct MissionsTest : TownTest {
  Ref<MissionHandler> missions = MissionHandler::Instance();
  Ref<DataStructure> wallet = DataStructure::Instance();

  Ref<TaskListener> Find(const std::string& id) const {
    for (const Ref<TaskListener>& listener : missions->taskListenerList) {
      if (listener->taskInfo.localId == id) return listener;
    }
    return {};
  }
  void Restart() {
    Enter();
    missions = MissionHandler::Instance();
    wallet = DataStructure::Instance();
  }
  void FinishPack() {
    while (!missions->taskListenerList.empty()) {
      const Ref<TaskListener> next = missions->taskListenerList.front();
      if (next->taskInfo.IsWaiting()) missions->ClearWaitTimeOfTask(next);
      missions->SkipTask(next);
      missions->Claim(next);
    }
  }
};

TEST_F(MissionsTest, FollowsWhatThePlayerBuysAndPaysOnce) {
  UpgradeLine& hire = NewTruckHandler::Instance()->GetData(TruckModel::Type1)->hire;
  const Ref<TaskListener> trucks = Find("mission_2");
  EXPECT_EQ(missions->NextMission(), trucks) << "the first one waits";
  for (int i = 0; i < 3; ++i) hire.Buy();
  EXPECT_EQ(trucks->taskInfo.ProgressText(), "3 / 4");
  EXPECT_FALSE(trucks->IsReadyToClaim());
  hire.Buy();
  EXPECT_TRUE(trucks->IsReadyToClaim());

  Restart();
  const IdleCurrency before = wallet->gameCurrency();
  const Ref<TaskListener> again = Find("mission_2");
  missions->Claim(again);
  missions->Claim(again);
  EXPECT_EQ(wallet->gameCurrency(), before + 200);
  EXPECT_FALSE(Find("mission_2"));
  Restart();
  EXPECT_FALSE(Find("mission_2"));
}

TEST_F(MissionsTest, AChestOpensTheNextPackOnce) {
  FinishPack();
  EXPECT_FALSE(missions->NextMission()) << "the chest comes first";
  const MissionPackModel* pack = missions->PackToClaim();
  ASSERT_TRUE(pack);
  const IdleCurrency gems = wallet->gems();
  missions->DoOnMissionPackRewardClaim(pack->index);
  missions->DoOnMissionPackRewardClaim(0);
  EXPECT_EQ(wallet->gems(), gems + 3);
  EXPECT_TRUE(missions->NextMission());
  Restart();
  EXPECT_FALSE(missions->PackToClaim());
  EXPECT_EQ(missions->missionController.GetActivePackIndex(), 1);
}

TEST_F(MissionsTest, AChapterEndsAlthoughSomeOfItsBuildingsDoNotExist) {
  for (int packs = 0; packs < 10 && !missions->missionController.IsAllMissionCompleted(); ++packs) {
    FinishPack();
    if (const MissionPackModel* pack = missions->PackToClaim()) missions->DoOnMissionPackRewardClaim(pack->index);
  }
  EXPECT_TRUE(missions->missionController.IsAllMissionCompleted());
  EXPECT_TRUE(missions->Is_X_MissionCompleted());
}
