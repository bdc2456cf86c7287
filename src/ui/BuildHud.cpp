#include "ui/BuildHud.h"

#include "ui/IsometricCameraTouchControl.h"
#include "ui/UIHandler.h"
#include "ui/WorldButton.h"

void BuildHud(Object& scene) {
  scene.Create<IsometricCameraTouchControl>();
  scene.Create<WorldTaps>();
  scene.Create<UIHandler>();
}
