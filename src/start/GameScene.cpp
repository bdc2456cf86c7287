#include "start/GameScene.h"

#include "cloud/SyncUIView.h"
#include "core/App.h"
#include "core/EventManager.h"
#include "core/GameManager.h"
#include "depot/BuildDepot.h"
#include "depot/TruckUIPanel.h"
#include "economy/BuildEconomy.h"
#include "engine/Misspelt.h"
#include "engine/Texts.h"
#include "farm/BuildFarm.h"
#include "hubs/BuildHubs.h"
#include "materials/BuildMaterials.h"
#include "minigame/BuildMiniGame.h"
#include "missions/BuildMissions.h"
#include "municipality/BuildMunicipality.h"
#include "newtown/BuildNewTown.h"
#include "offers/BuildOffers.h"
#include "plants/BuildPlants.h"
#include "progression/BuildProgression.h"
#include "sponsored/DeduzuManager.h"
#include "start/GameDataValidationCode.h"
#include "start/GameReports.h"
#include "start/LoadingSceneReferenceHolder.h"
#include "store/BuildStore.h"
#include "town/BuildTown.h"
#include "town/HousingUpgradePanel.h"
#include "town/TrashPileData.h"
#include "tutorials/BuildTutorials.h"
#include "ui/BottomHUD.h"
#include "ui/BuildHud.h"
#include "ui/ProductionIndicationManager.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"
#include "water/BuildWater.h"

namespace {
// The buttons of the bottom bar that lead to the buildings.
struct BuildingButtons : Component {
  void OnCreate() override {
    const Ref<BottomHUD> bar = UIHandler::Instance()->bottomHUD;
    bar->AddButton("truck", "depot", "blue", [] { UIHandler::Open<TruckUIPanel>(); });
    bar->AddButton("house", "town", "orange", [] {
      if (!TrashPileData::Instance()->IsAnyHomeVisible()) {
        return TutorialHandler::UpgradeTutorial(TutorialType::CleanDumpWithName, Tr("hints", "nobody_lives_here"));
      }
      HousingUpgradePanel::OpenHousePanel();
    });
    const Ref<ProductionIndicationManager> troubles = ProductionIndicationManager::Instance();
    troubles->CountOn(bar->AddButton("factory", "plants", "green", [troubles] {
      if (!troubles->HelpPlants()) UIHandler::Instance()->OnClickOnFactoryButton();
    }));
  }
};
}  // namespace

// Everything is made first; then each OnCreate() runs, in this order.
void BuildGameScene(Object& scene) {
  scene.Add<App>();
  BuildEconomy(scene);
  BuildProgression(scene);
  BuildTown(scene);
  BuildPlants(scene);
  BuildDepot(scene);
  BuildMunicipality(scene);
  BuildWater(scene);
  BuildFarm(scene);
  BuildNewTown(scene);
  BuildMaterials(scene);
  BuildStore(scene);
  BuildOffers(scene);
  DeduzuManager::Boot();
  BuildHubs(scene);
  BuildMissions(scene);
  BuildTutorials(scene);
  BuildHud(scene);
  BuildMiniGame(scene);
  scene.Create<BuildingButtons>();
  scene.Create<GameReports>();

  GameInitFlowData flow;
  LoadAllOf(flow, "tuning/startup");
  if (flow.modules.empty()) throw std::runtime_error("tuning/startup.json names no modules to start");
  scene.Create<EventManagerContext>();
  scene.Create<GameDataValidationCode>();
  const Ref<GameManager> manager = scene.Create<GameManager>(flow);
  manager->onGameInitialized.Add(manager.Get(), [manager] { manager->Add<SyncTrigger>(); });
  const Ref<LoadingSceneReferenceHolder> loading = Ui::Root(Layer::System).Create<LoadingSceneReferenceHolder>();
  loading->UpdateProgresBar(1);
  manager->fakeLoadingScreen = loading;
  manager->onStartUpShown.Add(loading.Get(), &LoadingSceneReferenceHolder::Leave);
}
