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
    // It hides no number.
    pin->object->SetIndex(0);
    // It bobs up and down, and that room is its own.
    constexpr float bob = 14;
    pin->SetSize({size, size + bob});
    const Ref<Image> image = WorldTaps::TapThrough(pin, above)->Create<Image>(icon);
    image->Fill(0, bob, 0, 0);
    MoveLocal(image, {0, -bob, 0}, 0.6f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  }
  // It lies on the building itself, which grows: over the roof it would lie on the one behind.
  if (comesNow && height <= 0) pin->above = ObjectParticleEffectHandler::AnchorOf(above).roof * Vec3{1, 0.3f, 1};
  pin->SetShown(isShown);
}
