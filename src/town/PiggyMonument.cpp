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

void PiggyMonument::PutUp() {
  const TownMap::Ground& municipality = TownMap::Instance()->Site("municipality");
  pig = Create<Model>("piggy_bank");
  pig->object->SetLocalScale(TownMap::houseScale);
  // Behind its own fence is a building site at first.
  pig->SetPosition(TownMap::From(municipality, {10, 0, 54}));
  pig->object->SetLocalTurn({0, municipality.turn, 0});
  pig->object->Add<WorldButton>([] { PiggyBankManager::Instance()->OpenScreen(TriggeredBy::monument); });
}
