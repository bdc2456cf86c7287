#include "newtown/P4_TollBoothLogicController.h"

#include "core/App.h"
#include "core/ScriptableObjectProvider.h"
#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "missions/MissionHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/PopUpGenerator.h"
#include "ui/UIHandler.h"
#include "widgets/ProgressPin.h"

static const BaseTollBoothData& Tuning() {
  return ScriptableObjectProvider::Get<BaseTollBoothData>("toll_booth_config");
}

void P4_TollBoothLogicController::OnCreate() {
  SetUpBuilding({.name = "toll_booth",
                 .stage = StageType::TollBooth,
                 .mission = MissionUnlockType::TollBooth,
                 .payer = GameCurrencyChangeId::P4_Building,
                 .siteSize = 0.5f},
                "toll booth", "toll_booth", {.zoom = 70});
  progress = building->Add<ProgressPin>(16.0f);
}

void P4_TollBoothLogicController::PreInit() {
  runTimeData_TollBoothStation.InitializeData(Tuning());
  App::KeepRecord(this, "toll_both", "P4_TollBooth", runTimeData_TollBoothStation);
  SetUpLock();
  // The building site lies beside the lane, where trucks drive already.
  lock->MoveSite({23, 0, -6});
}

void P4_TollBoothLogicController::Init() {
  MissionHandler::Instance()->onMissionClaimed.Add(this, [this](const auto&) { GiveWhenKnown(); });
  GiveWhenKnown();
}

void P4_TollBoothLogicController::GiveWhenKnown() {
  const Missions::MissionCount missions =
      MissionHandler::Instance()->missionController.GetTotalCountOfCompletedClaimedMission();
  if (missions.collected >= Tuning().missionsBefore) SetLock_To_ForcedUnlock();
}

Routine P4_TollBoothLogicController::TakeToll() {
  const float seconds = runTimeData_TollBoothStation.speed.Amount();
  closing.Stop();
  TurnBarrier(false);
  progress->Run("clock", seconds);
  co_await GameSeconds(seconds);
  const IdleCurrency toll = runTimeData_TollBoothStation.earning.Value();
  DataStructure::Instance()->UpdateBiz(toll, false);
  PopUpGenerator::Popup_BizCash(building, DataStructure::Arriving(Currency::BizCash, toll).ToShortString());
  Animate(this, 0, 360, 1.2f, [coin = building->Part("coin")](float turn) mutable { coin.SetTurn({0, turn, 0}); });
  TurnBarrier(true);
  closing = After(Clock::Game, 3, [this] { TurnBarrier(false); });
}

void P4_TollBoothLogicController::TurnBarrier(bool opens) {
  for (const char* signal : {"signal1", "signal2"})
    building->Part(signal).SetColor(SolidModel::PaletteColor(opens ? "signal" : "red"));
  barrier.Stop();
  barrier = Animate(this, barrierTurn, opens ? 48 : 0, 0.3f, [this](float turn) {
    barrierTurn = turn;
    building->Part("arm1").SetTurn({0, 0, turn});
    building->Part("arm2").SetTurn({0, 0, -turn});
  });
}

void P4_TollBoothLogicController::OnUnlocked() {
  runTimeData_TollBoothStation.isTollBoothUnlock = true;
  FTUE_Handler::Instance()->p4_FTUE_TollBooth.StartFTUE_Tutorial();
}

void P4_TollBoothLogicController::OpenPanel() { UIHandler::Open<TollBoothScreen>(); }

void TollBoothScreen::Fill() {
  RunTimeData_TollBooth& data = P4_TollBoothLogicController::Instance()->runTimeData_TollBoothStation;
  SetHeaderColor(Theme::Get("teal"));
  ShowPicture("toll_booth");
  AddRow(data.earning, "earning", {"toll_booth", "earning"});
  AddRow(data.speed, "clock", {"toll_booth", "speed"});
}
