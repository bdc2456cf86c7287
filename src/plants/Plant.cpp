#include "plants/Plant.h"

#include "core/GameManager.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "core/ScriptableObjectProvider.h"
#include "missions/MissionEventHandler.h"
#include "progression/PrestigeHandler.h"
#include "services/GA_Event_Wrapper.h"
#include "town/FactoryVisualUpgrade.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/Earn.h"

void Plant::SetUpPlant(Rules its, const std::string& site, Look look) {
  rules = std::move(its);
  look.stage = rules.stage;
  SetUp(TownMap::Instance()->PutUp(*object, site, rules.name + "_plant"), look);
  prestigeEarningMultiplier =
      PrestigeHandler::currentPrestigeData().earningMulti_Stages.GetStageEarningMultiplier(rules.stage);
}

void Plant::SetUpLines(const CurrentIncineratorData::Names& names) {
  currentSepa_data.InitializeData(ScriptableObjectProvider::Get<BaseIncineratorFactoryData>(rules.name + "_config"),
                                  names);
  if (IsUnlocked()) gate.Set_UnlockSetUp();
  gate.SetUp(this, {.details = ScriptableObjectProvider::Get<FactoryUnlockDetails>(rules.name + "_unlock"),
                    .manualTrigger = "manual_unlock_ui_" + rules.name,
                    .forcedTrigger = "forced_unlock_ui_" + rules.name});
  gate.onUnlocked.Add(this, &Plant::Unlock);
  lock = Add<UnlockFunctionality>(gate, building, TextKey{rules.name, "title"}, 26.0f);
  GameManager::Instance()->AddUnlockMissionKey(IsUnlocked(), rules.mission);
  const Ref<FactoryVisualUpgrade> visual = Add<FactoryVisualUpgrade>(building, std::vector{5, 10, 20});
  visual->InitVisual(currentSepa_data.processing.Level());
  currentSepa_data.processing.onLevelUp.Add(this, [visual](int level) { visual->SetFactoryUpgrade(level); });
}

void Plant::OpenOrOffer() {
  if (!IsUnlocked() || rules.next.empty()) return;
  OneTimeTriggerPointsManager::FireTrigger("manual_unlock_ui_" + rules.next);
}

void Plant::Unlock() {
  rules.isOpen = true;
  GameManager::Instance()->AddUnlockMissionKey(true, rules.mission);
  MissionEventHandler::Instance()->TriggerUnlockFactory(rules.mission);
  if (!isForcedUnlock) GA_Event_Wrapper::TriggerModuleUnlockedEvent(rules.name, false);
  OnUnlocked();
  FocusOnThisArea();
  GA_Event_Wrapper::TriggeModuleReadyToUnlockEvent(rules.next);
  OpenOrOffer();
}

void Plant::UpdateIncomeToCollect(float pieces) {
  Earn(building, currentSepa_data.earning.Value() * pieces * prestigeEarningMultiplier, rules.payer);
}

std::vector<UpgradeLine*> Plant::Lines() {
  return {&currentSepa_data.processing, &currentSepa_data.earning, &currentSepa_data.truckSpeed};
}

void Plant::DoOnClickOnThisHouse() {
  if (lock->lockedObject) return lock->OnClickUnlock();
  if (FTUE_Handler::Instance()->isFTUEDone) OpenPanel();
}
