#include "missions/MissionTaskModel.h"

#include "engine/Math.h"
#include "engine/Texts.h"
#include "save/AppStatic.h"

using Prefs = AppStatic::PersistentPrefsWrapper;

static constexpr const char *timerKey = "_wait_timer", *completedKey = "_completed", *collectedKey = "_collected",
                            *valueKey = "_missionCurValue", *advertsKey = "_missionData";

std::string MissionTaskModel::Title() const {
  const std::string name = townBuildingType != TownBuildingType::None ? Tr("Housing", EnumName(townBuildingType))
                           : newTownBuildingType != P4_NewTownBuildingEnum::None
                               ? Tr("missions", EnumName(newTownBuildingType))
                               : "";
  // Missions from outside may know a title that this version of the game doesn't.
  const std::string special = Missions::ConfigKeys::LocalizationKey.In(overrideData).value_or(text);
  const std::string& key = Texts::Has("missions", special) ? special : text;
  return Tr("missions", key, targetValue, name, targetValue.RealValue());
}

bool MissionTaskModel::FillsByItself() const {
  return taskType == TaskType::CollectTrash || taskType == TaskType::CollectCash ||
         taskType == TaskType::Deposit_x_Ton_In_DumpYard;
}

float MissionTaskModel::Timer() const { return Prefs::GetFloat(localId + timerKey, taskDefaultWaitTime); }
void MissionTaskModel::SetTimer(float seconds) const { Prefs::SetFloat(localId + timerKey, seconds); }
bool MissionTaskModel::IsCompleted() const { return Prefs::GetInt(localId + completedKey) == 1; }
void MissionTaskModel::SetCompleted(bool isCompleted) const { Prefs::SetInt(localId + completedKey, isCompleted); }
bool MissionTaskModel::IsCollected() const { return Prefs::GetInt(localId + collectedKey) == 1; }
void MissionTaskModel::SetCollected(bool isCollected) const { Prefs::SetInt(localId + collectedKey, isCollected); }

// Kept as a double: once the sum is large, a float would lose small payments.
double MissionTaskModel::CurrentValue() const {
  return AppStatic::DataSystem().GetValue<double>("persistent", localId + valueKey);
}
void MissionTaskModel::SetCurrentValue(double value) const {
  AppStatic::DataSystem().SetValue("persistent", localId + valueKey, value);
}

std::string MissionTaskModel::ProgressText() const {
  if (targetValue <= 1) return "";
  return IdleCurrency(std::floor(CurrentValue() + 0.005)).ToShortString() + " / " + targetValue.ToShortString();
}

float MissionTaskModel::GetProgress() const {
  const double target = targetValue.RealValue();
  return target > 0 ? Clamp01(float(CurrentValue() / target)) : 1;
}

// Halves are rounded to the even number.
static int Discounted(int cost, float progress) {
  if (!(progress >= 0.25f && progress <= 1)) return cost;
  const float part = progress < 0.5f ? 0.75f : progress < 0.75f ? 0.5f : 0.25f;
  return std::max(1, int(std::nearbyint(float(cost) * part)));
}

int MissionTaskModel::GetGemCostForMission(float progress) const { return Discounted(gemCostToSkipMission, progress); }

namespace {
// How many adverts were watched, and how many it takes.
struct MissionSpecificData {
  int rvWatched = 0, rvCost = 0;
  FIELDS(rvWatched, rvCost)
};
MissionSpecificData AdvertsOf(const std::string& localId) {
  return AppStatic::DataSystem().GetObject<MissionSpecificData>("persistent", localId + advertsKey);
}
}  // namespace

int MissionTaskModel::GetTotalRvWatched() const { return AdvertsOf(localId).rvWatched; }

int MissionTaskModel::GetRVCostCount(float progress) const {
  const MissionSpecificData adverts = AdvertsOf(localId);
  return adverts.rvWatched > 0 ? adverts.rvCost : Discounted(rvCostToSkipMission, progress);
}

bool MissionTaskModel::IncrementRVWatchCount(int cost) const {
  MissionSpecificData adverts = AdvertsOf(localId);
  if (adverts.rvWatched == 0) adverts.rvCost = cost;
  ++adverts.rvWatched;
  AppStatic::DataSystem().SetObject("persistent", localId + advertsKey, adverts);
  return adverts.rvWatched >= adverts.rvCost;
}

void MissionTaskModel::ClearMissionData(const std::string& localId) {
  for (const char* key : {timerKey, completedKey, collectedKey, valueKey, advertsKey}) Prefs::DeleteKey(localId + key);
}
