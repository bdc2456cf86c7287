#include "widgets/WorldSign.h"

#include "engine/StillPin.h"
#include "widgets/ObjectParticleEffectHandler.h"
#include "widgets/WorldButton.h"

void WorldSign::Show(const Ref<Component>& above, bool isShown) {
  if (!pin && !isShown) return;
  const bool comesNow = isShown && !IsShown();
  if (!pin) {
    pin = Ui::Root(Layer::Pins).Create<StillPin>(above, Vec3{0, height, 0}, 140);
    pin->object->name = icon + " sign";
    // Beneath all other signs, so that it hides no number.
    pin->object->SetIndex(0);
    // Includes the room in which the icon bobs up and down.
    constexpr float bob = 14;
    pin->SetSize({size, size + bob});
    const Ref<Image> image = WorldTaps::TapThrough(pin, above)->Create<Image>(icon);
    image->Fill(0, bob, 0, 0);
    MoveLocal(image, {0, -bob, 0}, 0.6f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  }
  // Without a height of its own the sign lies on the building, as over the roof it would cover the building behind. Its
  // place is looked up each time that the sign comes, as buildings grow.
  if (comesNow && height <= 0) pin->above = ObjectParticleEffectHandler::AnchorOf(above).roof * Vec3{1, 0.3f, 1};
  pin->SetShown(isShown);
}
