#pragma once

#include "core/Module.h"
#include "widgets/WorldSign.h"

// Upgrade markers watch the flag.
struct IUpgradeAvailable {
  virtual ~IUpgradeAvailable() = default;
  Observable<bool> isUpgradeAvailable;
};

// The arrow over a building while the player can pay for one of its upgrades:
//   building->Add<UpgradeArrowView>(Ref<IUpgradeAvailable>(conveyor), 24.0f);
class UpgradeArrowView : public Component {
 public:
  UpgradeArrowView(Ref<IUpgradeAvailable> dataContext, float height)
      : dataContext(dataContext), arrowView("upgrade", height) {}
  void OnCreate() override;

 private:
  const Ref<IUpgradeAvailable> dataContext;
  WorldSign arrowView;
};
