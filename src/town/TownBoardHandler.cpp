#include "town/TownBoardHandler.h"

#include "core/GameManager.h"
#include "engine/Model.h"
#include "map/TownMap.h"
#include "save/StoredValue.h"
#include "ui/IsometricCameraTouchControl.h"

static const StoredValue<std::string> townName("old_town", "townName", "Marrowby");

void TownBoardHandler::PutUp() {
  if (!Instance()) Engine::Get().Scene().Create<TownBoardHandler>();
}

static Vec3 Place() { return TownMap::Instance()->Plot(0).position + Vec3{-3, 0, -42}; }

GroundBox TownBoardHandler::Ground() { return GroundBox::From(Place() + Vec3{0, 0, 5}, {15, 14}); }

void TownBoardHandler::OnCreate() {
  SetPosition(Place());
  object->SetLocalScale(TownMap::houseScale);
  Add<Model>("town_board");
  // The name stands on the light part of the board.
  pin = Ui::Root(Layer::Pins).Create<Pin>(this, Vec3{0, 3.2f, 0}, 130);
  pin->SetSize({146, 30});
  pin->isPainted = true;
  townNameText = pin->Create<Text>(townName, 28);
  townNameText->Bold().Align(0.5f).Fill();
}

void TownBoardHandler::OnDestroy() {
  if (pin) pin->Destroy();
}

void TownBoardHandler::UpdateTownName(std::string name) {
  std::erase_if(name, [](char letter) { return letter == '<' || letter == '>'; });
  if (!name.empty()) townName = name;
  townNameText->Set(townName);
}

void TownBoardHandler::UpgradePart(const Ref<Component>& part, std::function<void()> onDoneCall) {
  IsometricCameraTouchControl::Instance()->LerpWithTween(part->Position(), 0.1f,
                                                         [part, onDoneCall = std::move(onDoneCall)] {
                                                           if (part)
                                                             GameManager::Instance()->UpgradePart(part, onDoneCall);
                                                         });
}
