#pragma once

#include "core/GameInitFlowSystem.h"
#include "core/GameInitializeCallback.h"
#include "core/Module.h"
#include "core/PriorityQueuePipeline.h"
#include "core/Singleton.h"
#include "core/SpriteDatabase.h"
#include "engine/Camera.h"
#include "engine/Event.h"
#include "engine/PerGame.h"
#include "names/MissionUnlockType.h"
#include "names/MonumentType.h"
#include "platform/Adverts.h"
#include "save/StoredValue.h"
#include "services/CommonDataModelForRemoteConfig.h"
#include "services/ZorrimAGSEventsHandler.h"

struct BannerStateInfoArgs {
  bool isBannerActiveOnScreen = false;
};

// Brings the game scene up, module by module, and owns what its modules share.
class GameManager : public SingletonBaseController<GameManager> {
 public:
  // The modules that start up, and when.
  explicit GameManager(GameInitFlowData flow) : flow(std::move(flow)) {}

  // Runs the action now when the game is up, and otherwise as soon as it is.
  static void CallOrAddToGameInitListIfNotInitialize(const Entity* owner, std::function<void()> action);
  bool IsGameInitialized() const { return gameInitializeCallback.IsGameInitialized; }
  // Both are raised once, when all modules are initialised; the second one is for listeners that outlive scenes.
  Event<> onGameInitialized;
  static inline PerGame<Event<>> OnGameInitializedStaticEvent;

  // Whoever needs longer than the start-up keeps the loading picture until it is ready, though not for ever.
  void RegisterScript(const std::string& scriptName) { registeredScripts.insert(scriptName); }
  void MarkScriptReady(const std::string& scriptName);
  Event<> OnAllScriptsReady;
  // The loading picture that hides the scene while it starts. It may leave at onStartUpShown.
  Ref<Component> fakeLoadingScreen;
  Event<> onStartUpShown;

  // Called when the scene begins to load, so that analytics hear how long that took.
  static void StartMeasureSceneLoadingTime();

  // Popups take turns here.
  PriorityQueuePipeline& GetPipeline() { return pipeline; }
  void StartPipeline(bool isStart) { pipeline.StartPipeline(isStart); }

  // The features that are open in this scene, for missions that wait for them.
  void AddUnlockMissionKey(bool add, MissionUnlockType key);
  bool IsUnlockMissionKeyContain(MissionUnlockType key) const;
  static MissionUnlockType GetRelevantMissionUnlockType(MonumentType monument);
  void AddUnlockMissionKey(bool add, MonumentType key) { AddUnlockMissionKey(add, GetRelevantMissionUnlockType(key)); }
  bool IsUnlockMissionKeyContain(MonumentType key) const {
    return IsUnlockMissionKeyContain(GetRelevantMissionUnlockType(key));
  }

  // No banner is ever shown; who leaves room for one hears so here.
  Event<BannerStateInfoArgs> m_bannerStateChangeEvent;
  void ChangeBannerState() { m_bannerStateChangeEvent.Raise(GetBannerState()); }
  static BannerStateInfoArgs GetBannerState() { return {isAdPresent}; }
  static constexpr bool isAdPresent = false;
  static void DisplayBanner() { Instance()->ChangeBannerState(); }
  static void HideBanner() { Instance()->ChangeBannerState(); }
  static constexpr bool IsRemoveAdIapConfigEnable() { return true; }

  // Offers to play without adverts, unless a tutorial plays.
  void DisplayRemoveAdfPopup();
  // How the store shows that offer; it ends the item when the player has decided.
  std::function<void(const PriorityQueuePipeline::Item&)> showRemoveAdView;
  void OnAnyIapPurchased();
  // The player has ever bought something.
  const BoolPropertyWithScop isAnyIapDone{"global", "is_any_iap_done"};

  // Analytics never break the game: what fails there is logged.
  void StartSession(const std::string& triggeredName);
  void SessionEnd();
  void OnPromotionViewData(const PromotionView& promotionView, bool isPurchase);
  void OnPromotionViewFailData(const PromotionView& promotionView, bool isPurchaseFail);
  void PassCollectAGSEventData(const CollectAGS& collectAGS);
  void RefreshSuperProperty();

  // A new part of a building falls into its place.
  void UpgradePart(const Ref<Component>& part, std::function<void()> onDoneCall = {});

  // The town is neither drawn nor touched while a game of its own fills the screen.
  void EnableAllComponent() { SetMainSceneShown(true); }
  void DisableAllComponent() { SetMainSceneShown(false); }

  // Icons by id.
  const SpriteDatabase spriteDatabase;

  // What is known of the player, by which remote settings are chosen. Whoever changes it has to save it.
  CommonDataModelForRemoteConfig commonDataModelForRemoteConfig;

  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override { pipeline.CheckAndExecute(); }
  void OnDestroy() override;

 private:
  Routine StartUp();
  Routine StartOffers();
  void Announce();
  void CountSession();
  void SetMainSceneShown(bool shown);
  void DestroyOldLoadingScreen();
  void ADClosedCallback(AdvertUnit unit);
  void Report(const std::function<void(ZorrimAGSEventsHandler&)>& report);

  const GameInitFlowData flow;
  std::vector<Ref<IDataInitialize>> finalList;
  GameInitializeCallback gameInitializeCallback;
  std::set<std::string> registeredScripts, readyScripts;
  PriorityQueuePipeline pipeline;
  std::vector<MissionUnlockType> _unlockKeys;
  int interstitialAdCount = 0;
  // The offer to play without adverts, while it's shown or waits for its turn.
  std::weak_ptr<PriorityQueuePipeline::PipelineItem> removeAdItem;
  // The town's camera, while the town is hidden.
  Ref<Camera> camera;
  std::optional<ZorrimAGSEventsHandler> zorrimAGSEventsHandler;
};
