#include "ui/PopUpGenerator.h"

#include "engine/Camera.h"
#include "engine/Screen.h"
#include "ui/SoundController.h"

void PopUpGenerator::Popup(const Ref<Component>& where, IdleCurrency amount) {
  Popup(where, "<icon=cash>+" + amount.ToShortString());
}

void PopUpGenerator::Popup(const Ref<Component>& where, const std::string& text) {
  if (!where || !Camera::Active()) return;
  const Vec2 pixel = Camera::Active()->ToScreen(where->Position());
  if (Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(pixel)) {
    SoundController::PlaySound(SoundController::cashcollection);
  }
  const Ref<Pin> pin = Ui::Root(Layer::Pins).Create<Pin>(where, Vec3{0, 12, 0}, 140);
  pin->SetSize({260, 60});
  pin->Create<Text>(text, 44, Theme::Get("text light"))->Bold().Align(0.5f).Outline(3, Theme::Get("text")).Fill();
  MoveLocal(pin, {0, -130, 0}, 1.3f).Ease(Ease::OutCubic);
  Animate(pin, 1, 0, 0.5f, [pin](float alpha) { pin->SetAlpha(alpha); }).Delay(0.9f).Then([pin] { pin->Destroy(); });
}
