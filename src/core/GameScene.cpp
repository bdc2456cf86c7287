#include "core/GameScene.h"

#include "core/App.h"
#include "core/EventButton.h"
#include "core/GameDataValidationCode.h"
#include "core/GameManager.h"
#include "core/LoadingSceneReferenceHolder.h"
#include "economy/BuildEconomy.h"
#include "engine/Content.h"
#include "engine/Texts.h"
#include "hubs/BuildHubs.h"
#include "missions/BuildMissions.h"
#include "municipality/BuildMunicipality.h"
#include "plants/BuildPlants.h"
#include "progression/BuildProgression.h"
#include "town/BuildTown.h"
#include "tutorials/BuildTutorials.h"
#include "ui/BuildHud.h"

// Creation hooks run in this order, once everything stands.
void BuildGameScene(Object& scene) {
  scene.Add<App>();
  BuildEconomy(scene);
  BuildProgression(scene);
  BuildTown(scene);
  BuildPlants(scene);
  BuildMunicipality(scene);
  BuildHubs(scene);
  BuildMissions(scene);
  BuildTutorials(scene);
  BuildHud(scene);

  GameInitFlowData flow;
  Content::Load(flow, "tuning/startup");
  if (flow.modules.empty()) throw std::runtime_error("tuning/startup.json names no modules to start");
  scene.Create<EventManagerContext>();
  scene.Create<GameDataValidationCode>();
  const Ref<GameManager> manager = scene.Create<GameManager>(flow);
  manager->fakeLoadingScreen = Ui::Root(Layer::System).Create<LoadingSceneReferenceHolder>(Tr("loading", "place"));
  manager->fakeLoadingScreen->UpdateProgresBar(1);
}
