#include "economy/PrestigeLevelData.h"

#include "engine/Engine.h"

float PrestigeLevelData::PrestigeEarningInfo_Town::GetTownEarningMultiplier(TownBuildingType house) const {
  for (const TownEarningMultiplier& entry : listTownBuilding) {
    if (entry.houseType == house) return entry.earningMultiPlier;
  }
  return 1;
}

float PrestigeLevelData::PrestigeEarningInfo_Stages::GetStageEarningMultiplier(StageType stage) const {
  for (const StageEarningMultiplier& entry : listOfStage) {
    if (entry.stageType == stage) return entry.earningMultiPlier;
  }
  return 1;
}

int PrestigeLevelData::GetTruckMaxMultiplier(TruckModel model, int level) const {
  const std::map<TruckModel, const std::vector<int>*> limits{
      {TruckModel::Type1, &truck1_MaxLimit}, {TruckModel::Type2, &truck2_MaxLimit},
      {TruckModel::Type3, &truck3_MaxLimit}, {TruckModel::Type4, &truck4_MaxLimit},
      {TruckModel::Drone, &drone_MaxLimit},  {TruckModel::HeliCopter, &heli_MaxLimit}};
  const auto found = limits.find(model);
  if (found == limits.end() || found->second->empty()) return 1;
  const std::vector<int>& limit = *found->second;
  return limit[std::min(size_t(level), limit.size() - 1)];
}

void PrestigeLevelData::EnableDisableObject() const {
  const auto show = [](const std::vector<std::string>& names, bool shown) {
    for (const std::string& name : names) {
      if (const Ref<Object> object = Engine::Get().Scene().FindNamed(name)) object->SetShown(shown);
    }
  };
  show(prestigeObjectToEnable, true);
  show(prestigeObjectToDisable, false);
}
