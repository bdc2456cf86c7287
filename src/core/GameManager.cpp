/*
 * Coordinates the running scene: script readiness, mission keys, the advert offer, analytics and
 * the scene's visibility. Scripts report through MarkScriptReady, and the last one raises
 * OnAllScriptsReady and removes the loading screen. Closed interstitials lead through
 * ADClosedCallback to DisplayRemoveAdfPopup, which queues the offer in the pipeline. Analytics
 * events go through Report, which keeps their exceptions away from the game.
 */
#include "core/GameManager.h"

#include "core/App.h"
#include "core/ChaseManager.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "core/TriggerPointsManager.h"
#include "engine/Particles.h"
#include "engine/Widget.h"
#include "platform/Analytics.h"
#include "save/ScopeExtensions.h"
#include "services/DataRecordBetweenMissions.h"
#include "services/GA_AnalyticsLogicController.h"
#include "services/GA_Event_Wrapper.h"
#include "services/SessionCheck.h"
#include "tutorials/FTUE_Handler.h"

void GameManager::CallOrAddToGameInitListIfNotInitialize(const Entity* owner, std::function<void()> action) {
  // Needs an existing GameManager, so it must not be called before there is one.
  Instance()->gameInitializeCallback.CallOrAddToGameInitListIfNotInitialize(owner, std::move(action));
}

void GameManager::MarkScriptReady(const std::string& scriptName) {
  // Unregistered names and repeats stop here. So the ready scripts are always a subset of the
  // registered ones, equal sizes mean that all are ready, and a repeat can't raise the final event
  // again.
  if (!registeredScripts.contains(scriptName) || !readyScripts.insert(scriptName).second) return;
  LogInfo("{} is ready! ({}/{})", scriptName, readyScripts.size(), registeredScripts.size());
  if (readyScripts.size() < registeredScripts.size()) return;
  LogInfo("All Script Ready :- All scripts are ready! Calling final callback...");
  OnAllScriptsReady.Raise();
  DestroyOldLoadingScreen();
}

void GameManager::AddUnlockMissionKey(bool add, MissionUnlockType key) {
  // Nothing to do if the key is already as wished. This keeps each key in the list at most once.
  if (add == IsUnlockMissionKeyContain(key)) return;
  if (add) {
    _unlockKeys.push_back(key);
  } else {
    std::erase(_unlockKeys, key);
  }
  LogInfo("Key {} {}.", EnumName(key), add ? "added" : "Removed");
}

bool GameManager::IsUnlockMissionKeyContain(MissionUnlockType key) const {
  return std::find(_unlockKeys.begin(), _unlockKeys.end(), key) != _unlockKeys.end();
}

MissionUnlockType GameManager::GetRelevantMissionUnlockType(MonumentType monument) {
  return monument == MonumentType::BrandenburgGate ? MissionUnlockType::Monuments_Brandenburg_Gate
                                                   : MissionUnlockType::None;
}

// After the first interstitial of a scene, and after every third one, the player is offered to play without adverts.
void GameManager::ADClosedCallback(AdvertUnit unit) {
  LogInfo("QuillmarshSetup :: ADClosedCallback : {}", EnumName(unit));
  if (unit != AdvertUnit::Interstitial) return;
  GA_Event_Wrapper::TriggerInterstitialEvent();
  ++interstitialAdCount;
  // True at counts 1, 3, 6, 9 and so on. The count rises even when the offer is then skipped.
  if (interstitialAdCount == 1 || interstitialAdCount % 3 == 0) DisplayRemoveAdfPopup();
}

void GameManager::DisplayRemoveAdfPopup() {
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  if (tutorials && tutorials->isPlayingAnyTutorial()) {
    LogInfo("Skip to display IAP offer : tutorial is running");
    return;
  }
  // The member doesn't keep the item alive, so it expires once nobody else holds it. Until then no
  // second offer is queued.
  if (!removeAdItem.expired()) {
    LogInfo("Skip to display IAP offer : RemoveAdView instance is already present");
    return;
  }
  if (!showRemoveAdView) return;
  const PriorityQueuePipeline::Item item = pipeline.GetNewQueueItem();
  removeAdItem = item;
  // Set before the item is queued, so that the function is there whenever its turn comes.
  item->onStart = showRemoveAdView;
  item->AddToQueue();
}

void GameManager::OnAnyIapPurchased() {
  isAnyIapDone = true;
  Adverts::Get().SetAdFree(true);
  static constexpr const char* count = "total_iap_done_yet";
  PersistentExtension::SetPersistentValue(count, PersistentExtension::GetPersistentValue<int>(count) + 1);
  GA_AnalyticsLogicController::SetCrashAnalyticsParameters();
}

void GameManager::Report(const std::function<void(ZorrimAGSEventsHandler&)>& report) {
  try {
    // Throws when there is no handler, which is then logged and reported like a failure of the
    // report itself.
    report(zorrimAGSEventsHandler.value());
  } catch (const std::exception& failure) {
    LogError("ZorrimAGSEventsHandler :: {}", failure.what());
    CrashReports::Report(failure.what());
  }
}

void GameManager::StartSession(const std::string& triggeredName) {
  Report([&](ZorrimAGSEventsHandler& analytics) { analytics.OnSessionStart(triggeredName); });
}
void GameManager::SessionEnd() {
  Report([](ZorrimAGSEventsHandler& analytics) { analytics.OnSessionEnd(); });
}
void GameManager::OnPromotionViewData(const PromotionView& promotionView, bool isPurchase) {
  Report([&](ZorrimAGSEventsHandler& analytics) { analytics.OnPromotionView(promotionView, isPurchase); });
}
void GameManager::OnPromotionViewFailData(const PromotionView& promotionView, bool isPurchaseFail) {
  Report([&](ZorrimAGSEventsHandler& analytics) { analytics.OnPromotionViewFail(promotionView, isPurchaseFail); });
}
void GameManager::PassCollectAGSEventData(const CollectAGS& collectAGS) {
  // Without a handler collecting is passed over silently, while the other events would log an
  // error through Report.
  if (!zorrimAGSEventsHandler) return;
  Report([&](ZorrimAGSEventsHandler& analytics) { analytics.OnCollectEventTrigger(collectAGS); });
}
void GameManager::RefreshSuperProperty() {
  Report([](ZorrimAGSEventsHandler& analytics) { analytics.RefreshSuperProperty(); });
}

void GameManager::UpgradePart(const Ref<Component>& part, std::function<void()> onDoneCall) {
  const Vec3 place = part->object->LocalPosition();
  // The part starts 60 units above its place and drops back in 0.3 seconds: from a height of 10 it
  // jumps to 70 and lands at 10. The place must be read before this, as it is the target of the
  // move.
  part->object->SetLocalPosition(place + Vec3{0, 60, 0});
  part->Show();
  // Dust and callback wait for the landing, so onDoneCall comes after this function has returned.
  MoveLocal(part, place, 0.3f).Then([part, onDoneCall] {
    part->Create<Particles>("dust")->DestroyWhenDone();
    if (onDoneCall) onDoneCall();
  });
}

void GameManager::SetMainSceneShown(bool shown) {
  // Remembers the camera at the first hiding only. A second call would otherwise look for the
  // active one when the scene's own is already disabled.
  if (!shown && !camera) camera = Camera::Active();
  if (camera) camera->SetEnabled(shown);
  // Forgotten once shown, so the next hiding takes the camera that is active then. Showing without
  // an earlier hiding touches no camera, only the layers.
  if (shown) camera = {};
  for (const Layer layer : {Layer::Pins, Layer::Hud, Layer::Panels}) Ui::Root(layer).SetShown(shown);
}
