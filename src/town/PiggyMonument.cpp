#include "town/PiggyMonument.h"

#include "engine/Theme.h"
#include "map/TownMap.h"
#include "store/PiggyBank.h"
#include "tutorials/FTUE_Handler.h"
#include "widgets/WorldButton.h"

void PiggyMonument::OnCreate() {
  PiggyBankManager::Instance()->onChecked.Add(this, [this](bool isAnyFull) {
    if (!pig && FTUE_Handler::Instance()->isTrashHubUnlockFTUEDone()) PutUp();
    if (pig) pig->SetPaint("pig", isAnyFull ? Theme::Get("yellow") : SolidModel::PaletteColor("pink"));
  });
}

// Behind its own fence is a building site at first.
static Vec3 Place() { return TownMap::From(TownMap::Instance()->Site("municipality"), {10, 0, 54}); }

GroundBox PiggyMonument::Ground() { return GroundBox::From(Place(), {9, 9}); }

void PiggyMonument::PutUp() {
  pig = Create<Model>("piggy_bank");
  pig->object->SetLocalScale(TownMap::houseScale);
  pig->SetPosition(Place());
  pig->object->SetLocalTurn({0, TownMap::Instance()->Site("municipality").turn, 0});
  pig->object->Add<WorldButton>([] { PiggyBankManager::Instance()->OpenScreen(TriggeredBy::monument); });
}
