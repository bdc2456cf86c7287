#include "municipality/BuildMunicipality.h"

#include "municipality/MunicipalityDroneManager.h"
#include "municipality/MunicipalityManager.h"
#include "municipality/MunicipalityUpgradePanel.h"

void BuildMunicipality(Object& scene) {
  scene.Create<MunicipalityManager>();
  scene.Create<MunicipalityDroneManager>();
  scene.Create<MunicipalityUpgradePanel>();
}
