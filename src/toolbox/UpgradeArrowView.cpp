#include "toolbox/UpgradeArrowView.h"

#include "core/GameManager.h"

void UpgradeArrowView::OnCreate() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    dataContext->isUpgradeAvailable.Subscribe(this, [this](bool isAvailable) { arrowView.Show(this, isAvailable); });
  });
}
