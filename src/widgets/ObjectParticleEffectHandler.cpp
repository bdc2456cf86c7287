#include "widgets/ObjectParticleEffectHandler.h"

#include "engine/Model.h"
#include "ui/PopUpGenerator.h"
#include "ui/SoundController.h"
#include "ui/TownBuilding.h"

void ObjectParticleEffectHandler::Show(StageType stage) {
  if (const Ref<TownBuilding> building = TownBuilding::Of(stage)) Show(building);
}

ObjectParticleEffectHandler::Anchor ObjectParticleEffectHandler::AnchorOf(const Ref<Component>& building) {
  const Ref<Model> model = building->object->FindBelow<Model>();
  if (!model) return {building->Position(), 1, {}};
  constexpr float houseWidth = 19;
  const FaceList shape = model->Shape();
  const Box& ground = shape.bounds;
  const float low = Lerp(ground.min.y, ground.max.y, 0.3f);
  Box walls{ground.max, ground.min};
  for (const Vec3& point : shape.points) {
    if (point.y > low) walls = walls.Including(point);
  }
  const Vec3 middle = walls.Center(), size = ground.Size();
  return {{middle.x, building->Position().y, middle.z},
          std::max(size.x, size.z) / houseWidth,
          Vec3{middle.x, ground.max.y, middle.z} - building->Position()};
}

void ObjectParticleEffectHandler::Show(const Ref<Component>& building) {
  const auto [place, scale, roof] = AnchorOf(building);
  PopUpGenerator::ShowHouseUpgradeParticle(building, place - building->Position(), scale);
  SoundController::PlaySound(SoundController::confettie);
}
