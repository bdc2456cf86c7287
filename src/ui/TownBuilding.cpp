#include "ui/TownBuilding.h"

#include "core/GameManager.h"
#include "engine/PerGame.h"
#include "progression/PrestigeHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/UI_Assets_Resources.h"

static PerGame<std::map<StageType, Ref<TownBuilding>>> buildings;

Ref<TownBuilding> TownBuilding::Of(StageType stage) {
  const auto found = buildings->find(stage);
  return found == buildings->end() ? Ref<TownBuilding>() : found->second;
}

void TownBuilding::SetUp(const Ref<Model>& model, Look its) {
  building = model;
  look = its;
  prestigeEarningMultiplier =
      PrestigeHandler::currentPrestigeData().earningMulti_Stages.GetStageEarningMultiplier(look.stage);
  arrow.emplace("upgrade", look.signHeight, look.signSize);
  if (look.stage != StageType::None) (*buildings)[look.stage] = this;
  worldButton = Add<WorldButton>([this] { DoOnClickOnThisHouse(); });
  GameManager::CallOrAddToGameInitListIfNotInitialize(this,
                                                      [this] { Every(Clock::Game, 0, 1, [this] { RefreshSigns(); }); });
}

bool TownBuilding::CanBuySomething() {
  if (!IsOpen()) return false;
  const std::vector<UpgradeLine*> lines = Lines();
  return std::any_of(lines.begin(), lines.end(), [](const UpgradeLine* line) { return line->CanUpgrade(); });
}

int TownBuilding::CountOffers() {
  if (!CanBuySomething()) return 0;
  const std::vector<UpgradeLine*> lines = Lines();
  return int(std::count_if(lines.begin(), lines.end(), [](const UpgradeLine* line) { return line->CanUpgrade(); }));
}

void TownBuilding::RefreshSigns() {
  const int offers = CountOffers();
  seen = std::min(seen, offers);
  arrow->Show(building, offers > seen && FTUE_Handler::Instance()->isFTUEDone);
}

void TownBuilding::FocusOnThisArea() {
  IsometricCameraTouchControl::Instance()->FocusOn(Position() + look.view, look.zoom);
}

const char* TownBuilding::Particle() {
  const char* const own = UI_Assets_Resources::GetFactoryParticle(look.stage);
  return own ? own : "glints";
}
