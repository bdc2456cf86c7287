#include "ui/BuildHud.h"

#include "ui/BestBuys.h"
#include "ui/HintManager.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/NotificationContentData.h"
#include "ui/ProductionIndicationManager.h"
#include "ui/SettingPanel.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"
#include "widgets/WorldButton.h"

void BuildHud(Object& scene) {
  // Made before the camera, so that it finds what was tapped before the camera moves on.
  scene.Create<WorldTaps>();
  scene.Create<IsometricCameraTouchControl>();
  scene.Create<UIHandler>();
  scene.Create<ProductionIndicationManager>();
  scene.Create<UIManager>();
  scene.Create<HintManager>();
  scene.Create<BestBuys>();
  scene.Create<NotificationContentData>();
  SettingPanel::ApplyStored();
}
