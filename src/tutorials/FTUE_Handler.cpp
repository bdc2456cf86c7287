#include "tutorials/FTUE_Handler.h"

#include "core/App.h"
#include "core/EventManager.h"
#include "economy/DataStructure.h"
#include "platform/Publisher.h"
#include "save/GameCallbacks.h"
#include "save/ScopeExtensions.h"

static constexpr const char *flowKey = "FTUE_NEW_FLOW", *thirdChapterKey = "allFtueData";

FTUE_NewDataToSave FTUE_NewDataToSave::Load() {
  return FtueFlowExtension::GetFtueFlowObject<FTUE_NewDataToSave>(flowKey);
}
void FTUE_NewDataToSave::Save() const { FtueFlowExtension::SetFtueFlowObject(flowKey, *this); }

void FTUE_Handler::OnCreate() {
  FillFirstTutorials();
  FillBuildingTutorials();
}

// What a building's own record says about one of its flags.
static bool IsSet(const boost::json::value& record, const char* flag) {
  const boost::json::object* members = record.if_object();
  const boost::json::value* found = members ? members->if_contains(flag) : nullptr;
  return found && found->is_bool() && found->get_bool();
}

void FTUE_Handler::PreInit() {
  using Json = boost::json::value;
  allFTUE_Data = RecyclingWareHouseExtension::GetRecyclingWareHouseObject(thirdChapterKey, allFTUE_Data);
  FTUE_NewDataToSave& seen = fTUE_NewDataToSave;
  seen = FTUE_NewDataToSave::Load();
  // A tutorial never plays for a building that the player has already, unless he left in the middle of it.
  const auto skip = [](bool& isSeen, const StepTutorial& tutorial, bool isOpen) {
    isSeen |= isOpen && !tutorial.IsUnderWay();
  };
  skip(seen.isPowerPlantUnlocked, ftue_PowerPlant,
       PowerPlantExtension::GetBoolFromIntPowerPlant("PP_PowerPlant_unlock"));
  skip(seen.isMunicipalityUnlocked, fTUE_Municipality,
       IsSet(MunicipalityExtension::GetMunicipalityObject<Json>("HumanDataToSave"), "isMunicipalityUnlock"));
  skip(seen.isSeparationUnlocked, fTUE_Separation, SeparationExtension::GetBoolFromIntSeparation("IsSeparationUnlock"));
  skip(seen.isRecyclingUnlocked, fTUE_Recycling, RecyclingExtension::GetBoolFromIntRecycling("IsRecyclingUnlock"));
  skip(seen.isWaterMunicipalityUnlocked, fTUE_WaterMunicipality_New,
       IsSet(WaterMunicipalityExtension::GetWaterMunicipalityObject<Json>("WaterMunicipality"),
             "isWaterMunicipalityUnlocked"));
  AppStatic::OnPreSave().Add(this, [this] {
    if (save.IsRunning()) save.Finish();
  });
  isInitDone = true;
}

// Once at each start of the game.
void FTUE_Handler::TellGameStarted() {
  static PerGame<bool> isGameOpen;
  if (std::exchange(*isGameOpen, true)) return;
  LogInfo("NotifyTimeBasedGameStarted");
  Publisher::Send("time_based_game_started", {});
}

void FTUE_Handler::Init() {
  // For a new player the game starts after the intro.
  if (fTUE_NewDataToSave.isIntroCompleted) TellGameStarted();
  if (const Ref<DataStructure> wallet = DataStructure::Instance()) {
    wallet->onTrashAdded.Add(this, [this](IdleCurrency tons) {
      if (tons >= 28) EnqueueId(3);
      if (tons >= 24) EnqueueId(4);
    });
  }
  ShowBars();
  StartWhatIsDue();
  SetUpWarehouse();
}

void FTUE_Handler::StartPrestige_3_Tutorial_Part2() {
  if (prestige_3_part_1.IsDone() && !isPlayingAnyTutorial()) prestige_3_part_2.StartFTUE_Tutorial();
}

// When the fourth chapter begins, this is stored under two other keys.
bool FTUE_Handler::isPrestige_2_FTUEDone() {
  fTUE_NewDataToSave.isSeparationUnlocked |= FtueCommonExtension::GetBoolFromIntFtueCommon("isPrestige_2_FTUEDone");
  return fTUE_NewDataToSave.isSeparationUnlocked || SeparationExtension::GetBoolFromIntSeparation("IsSeparationUnlock");
}

void FTUE_Handler::Set_isPlayingAnyTutorial(bool playing) {
  if (playing || m_isPlayingAnyTutorial) m_lastTutorialActiveTime = Time::Now(Clock::Real);
  m_isPlayingAnyTutorial = playing;
}

bool FTUE_Handler::IsTutorialActiveOrJustEnded(float graceSeconds) const {
  return m_isPlayingAnyTutorial || Time::Now(Clock::Real) - m_lastTutorialActiveTime < graceSeconds;
}

void FTUE_Handler::OnDataChanged() {
  save.Stop();
  save = After(Clock::Real, 2, [this] { fTUE_NewDataToSave.Save(); });
}

void FTUE_Handler::SaveFTUEData() {
  if (!App::IsGameInitialized) {
    LogInfo("Data is not saved because game is not initialized yet");
  } else if (!App::IsPrestigeLevelSwitching) {
    OnDataChanged();
  }
}

void FTUE_Handler::Savedata() {
  RecyclingWareHouseExtension::SetRecyclingWareHouseObject(thirdChapterKey, allFTUE_Data);
}

void FTUE_Handler::EnqueueId(int id) {
  if (std::find(ftueTriggerId.begin(), ftueTriggerId.end(), id) == ftueTriggerId.end()) ftueTriggerId.push_back(id);
  if (!isInitDone) return;
  const int next = ftueTriggerId.front();
  ftueTriggerId.pop_front();
  CallFTUEbyId(next);
}

void FTUE_Handler::CallFTUEbyId(int id) { isMoonStoneDue |= id == 5; }

void FTUE_Handler::CallOrAddToFTUE_P2_IfNotInitialize(const Entity* owner, std::function<void()> action) {
  ftueP3_part2Callback.CallOrAddToGameInitListIfNotInitialize(owner, std::move(action));
}

void FTUE_Handler::CompleteAllFTUE() {
  FTUE_NewDataToSave seen;
  seen.isIntroCompleted = seen.isTruckDepotUnlockCompleted = seen.isMayorAppointCompleted =
      seen.isMissionPanelIntroCompleted = seen.isPowerPlantUnlocked = seen.isTrashHUBUnlocked =
          seen.isIncineratorUnlockCompleted = seen.isMunicipalityUnlocked = true;
  seen.Save();
  IncineratorExtension::SetIncineratorValue("incinerator_unlock", 1);
  PowerPlantExtension::SetPowerPlantValue("PP_PowerPlant_unlock", 1);
}

void FTUE_Handler::DeleteNewFTUE_Data() { FtueFlowExtension::DeleteFtueFlowKey(flowKey); }
