#include "ui/ObjectParticleEffectHandler.h"

#include "engine/Model.h"
#include "ui/PopUpGenerator.h"
#include "ui/SoundController.h"
#include "ui/TownBuilding.h"

void ObjectParticleEffectHandler::Show(StageType stage) {
  if (const Ref<TownBuilding> building = TownBuilding::Of(stage)) Show(building);
}

ObjectParticleEffectHandler::Anchor ObjectParticleEffectHandler::AnchorOf(const Ref<Component>& building) {
  const Ref<Model> model = building->object->FindBelow<Model>();
  if (!model) return {building->Position(), 1};
  constexpr float houseWidth = 19;
  const Box box = ModelPart(model, 0).Bounds();
  const Vec3 middle = box.Center(), size = box.Size();
  return {{middle.x, building->Position().y, middle.z}, std::max(size.x, size.z) / houseWidth};
}

void ObjectParticleEffectHandler::Show(const Ref<Component>& building) {
  const auto [place, scale] = AnchorOf(building);
  PopUpGenerator::ShowHouseUpgradeParticle(building, place - building->Position(), scale);
  SoundController::PlaySound(SoundController::confettie);
}
