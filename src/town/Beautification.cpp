#include "town/Beautification.h"

#include "core/GameManager.h"
#include "engine/Content.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "ui/TownBuilding.h"

void Beautification::OnCreate() {
  struct DecorRecord {
    int levelToUpgrade = 0;
    std::string model;
    std::array<float, 2> at{};
    float turn = 0, scale = 1;
    LOCAL_FIELDS(levelToUpgrade, model, at, turn, scale)
  };
  std::map<std::string, std::vector<DecorRecord>> decors;
  Content::Load(decors, "towns/decor");
  object->SetLocalPosition(place.position);
  object->SetLocalTurn({0, place.turn, 0});
  for (const DecorRecord& record : decors[decor]) {
    const Ref<Model> thing = Create<Model>(record.model);
    thing->object->SetLocalPosition({record.at[0], 0, record.at[1]});
    thing->object->SetLocalTurn({0, record.turn, 0});
    thing->object->SetLocalScale(record.scale * TownMap::houseScale);
    thing->Hide();
    HousesBeautificationList.push_back({record.levelToUpgrade, thing});
  }
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { InitializeUpgradeObject(); });
}

void Beautification::ShowUpTo(int level) {
  for (const HousesBeautificationInfo& info : HousesBeautificationList)
    info.objectToUpgrade->SetShown(level >= info.levelToUpgrade);
}

void Beautification::OnHousesLevelUpgrade(int level) {
  for (const auto& [needed, thing] : HousesBeautificationList) {
    if (needed <= level && !thing->IsShown()) GameManager::Instance()->UpgradePart(thing);
  }
}

HousesBeautification::HousesBeautification(int uniqueId)
    : Beautification(TownMap::Instance()->Plot(uniqueId), "House"), uniqueId(uniqueId) {}

void HousesBeautification::InitializeUpgradeObject() {
  UpgradeLine& earning = Controller_Housing::Instance()->GetHousingData(uniqueId)->currentData.earning;
  earning.onLevelUp.RemoveAll(this);
  earning.onLevelUp.Add(this, &HousesBeautification::OnHousesLevelUpgrade);
  ShowUpTo(earning.Level());
}

FactoryBeautification::FactoryBeautification(StageType stage, const std::string& site)
    : Beautification(TownMap::Instance()->Site(site), site), stage(stage) {}

void FactoryBeautification::InitializeUpgradeObject() {
  const Ref<TownBuilding> building = TownBuilding::Of(stage);
  if (!building) return;
  currentLevel = building->GetCurrentLevel();
  building->RegistarUpgradeListner(this, [this](int level) { OnHousesLevelUpgrade(level); });
  ShowUpTo(currentLevel);
}
