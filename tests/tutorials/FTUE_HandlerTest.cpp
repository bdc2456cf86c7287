#include <gtest/gtest.h>

#include "core/EventManager.h"
#include "progression/PrestigeHandler.h"
#include "save/ScopeExtensions.h"
#include "tutorials/FTUE_Handler.h"

struct TutorialTest : testing::Test {
  Engine engine{{}};
  LogCapture log;
  Ref<FTUE_Handler> handler = engine.Scene().Create<FTUE_Handler>();
};

TEST_F(TutorialTest, BuildingsThatThePlayerHasNeedNoTutorial) {
  PowerPlantExtension::SetPowerPlantValue("PP_PowerPlant_unlock", 1);
  MunicipalityExtension::SetMunicipalityValue("HumanDataToSave", std::string(R"({"isMunicipalityUnlock": true})"));
  handler->PreInit();
  EXPECT_TRUE(handler->isPowerPlantFTUEDone());
  EXPECT_TRUE(handler->isMunicipalityFTUEDone());
  EXPECT_FALSE(handler->isTrashHubUnlockFTUEDone());
  EXPECT_FALSE(handler->isPrestige_2_FTUEDone());
}

TEST_F(TutorialTest, EachTutorialEndsOnceAndIsStoredTwoSecondsLater) {
  handler->PreInit();
  int told = 0;
  EventManager::RegisterListener("power_plant_tutorial_done", handler.Get(), [&](const auto&) { ++told; });
  handler->ftue_PowerPlant.StartFTUE_Tutorial();
  handler->ftue_PowerPlant.StartFTUE_Tutorial();
  EXPECT_EQ(told, 1);
  engine.RunFor(1);
  handler->fTUE_Municipality.StartFTUE_Tutorial();
  engine.RunFor(1.5f);
  EXPECT_FALSE(FTUE_NewDataToSave::Load().isPowerPlantUnlocked);
  engine.RunFor(0.6f);
  EXPECT_TRUE(FTUE_NewDataToSave::Load().isPowerPlantUnlocked);
  handler->fTUE_TrashHUB.StartFTUE_Tutorial();
  AppStatic::TriggerPreSaveEvent();
  EXPECT_TRUE(FTUE_NewDataToSave::Load().isTrashHUBUnlocked) << "a save never misses what is known already";
}

TEST_F(TutorialTest, MilestonesAreToldInTheirTurn) {
  handler->EnqueueId(3), handler->EnqueueId(5), handler->EnqueueId(5);
  handler->PreInit();
  handler->EnqueueId(4);
  EXPECT_FALSE(handler->isMoonStoneDue) << "the third comes first";
  handler->EnqueueId(4);
  EXPECT_TRUE(handler->isMoonStoneDue);
}

TEST_F(TutorialTest, TheWarehouseStandsFromTheThirdChapterOn) {
  const Ref<PrestigeHandler> chapters = engine.Scene().Create<PrestigeHandler>();
  chapters->wareHouse_Assets = &engine.Scene().CreateChild("warehouse");
  chapters->wareHouse_Construction_Assets = &engine.Scene().CreateChild("site");
  int told = 0;
  handler->CallOrAddToFTUE_P2_IfNotInitialize(handler.Get(), [&] { ++told; });
  PrestigeHandler::SetCurrentPrestigeLevel(1);
  handler->Init();
  EXPECT_FALSE(chapters->wareHouse_Assets->IsShown() || told);
  PrestigeHandler::SetCurrentPrestigeLevel(2);
  handler->Init();
  EXPECT_TRUE(chapters->wareHouse_Assets->IsShown() && told);
  EXPECT_FALSE(chapters->wareHouse_Construction_Assets);
  PrestigeHandler::SetCurrentPrestigeLevel(0);
}
