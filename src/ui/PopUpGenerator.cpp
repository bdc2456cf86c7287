#include "ui/PopUpGenerator.h"

#include "engine/Particles.h"
#include "ui/ParticleHandler.h"
#include "ui/SoundController.h"
#include "widgets/FloatText.h"

// Money only sounds when it can be seen, and softly, as it never stops coming.
static Ref<Widget> Earned(const Ref<Component>& where, const std::string& text) {
  const Ref<Widget> note = FloatText(where, text);
  if (note) SoundController::PlaySound(SoundController::cashcollection, 0.45f);
  return note;
}

void PopUpGenerator::Popup(const Ref<Component>& where, const std::string& cash) {
  const Ref<Widget> note = Earned(where, "<icon=cash> +" + cash);
  if (note) note->After(Clock::Real, 0.85f, [note] { ParticleHandler::PlayEarnedCash(note); });
}
void PopUpGenerator::Popup_BizCash(const Ref<Component>& where, const std::string& biz) {
  Earned(where, "<icon=biz> +" + biz);
}

void PopUpGenerator::PopupFromSuperClener(const Ref<Component>& where, const std::string& text) {
  FloatText(where, text);
}
void PopUpGenerator::PopupHint(const Ref<Component>& where, const std::string& text) {
  FloatText(where, text, {.scale = 0.7f, .seconds = 2, .width = 1250});
}
void PopUpGenerator::ShowCitizenParticle(const Ref<Component>& where, const std::string& people) {
  FloatText(where, "<icon=people> +" + people, {.scale = 0.7f});
}

void PopUpGenerator::ShowHouseUpgradeParticle(const Ref<Component>& where, Vec3 offset, float scale) {
  const Vec3 ground = where->Position() + offset;
  Puff("ring", ground, scale);
  const float part = std::sqrt(scale);
  for (const char* kind : {"confetti", "stars"}) Puff(kind, ground + Vec3{0, 9 * std::min(1.0f, part), 0}, part, part);
}

void PopUpGenerator::ShowTrashUpgradeParticle(const Ref<Component>& where) {
  for (const char* kind : {"ring", "stars"}) Puff(kind, where->Position(), 0.4f);
}
