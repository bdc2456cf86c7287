#include "town/TownBoardHandler.h"

#include "core/GameManager.h"
#include "engine/Model.h"
#include "town/TownMap.h"
#include "ui/IsometricCameraTouchControl.h"

void TownBoardHandler::OnCreate() {
  object->SetLocalScale(TownMap::houseScale);
  Add<Model>("town_board");
  pin = Ui::Root(Layer::Pins).Create<Pin>(this, Vec3{0, 4.4f, 0}, 130);
  pin->SetSize({260, 60});
  townNameText = pin->Create<Text>("", 34);
  townNameText->Bold().Align(0.5f).Fill();
}

void TownBoardHandler::OnDestroy() {
  if (pin) pin->Destroy();
}

void TownBoardHandler::UpgradePart(const Ref<Component>& part, std::function<void()> onDoneCall) {
  IsometricCameraTouchControl::Instance()->LerpWithTween(part->Position(), 0.1f,
                                                         [part, onDoneCall = std::move(onDoneCall)] {
                                                           if (part)
                                                             GameManager::Instance()->UpgradePart(part, onDoneCall);
                                                         });
}
