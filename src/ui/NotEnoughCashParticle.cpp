#include "ui/NotEnoughCashParticle.h"

#include "engine/Texts.h"

void NotEnoughCashParticle::Show(const Ref<Widget>& button, Currency currency) {
  const char* key = currency == Currency::Gems ? "not_enough_gems" : currency == Currency::BizCash ? "not_enough_biz" : "not_enough_cash";
  Show(button, Tr("common", key));
}

void NotEnoughCashParticle::Show(const Ref<Widget>& button, const std::string& reason) {
  if (HasTweens(button)) return;
  Animate(button, 0, 1, 0.35f, [button](float part) {
    button->object->SetLocalPosition({std::sin(part * 18) * 9 * (1 - part), 0, 0});
  }).Ease(Ease::Linear).On(Clock::Real);
  const Ref<Surface> note = button->Create<Surface>(Theme::Get("text bad"), 26);
  note->IgnoreLayout();
  const Ref<Text> text = note->Create<Text>(reason, 32, Theme::Get("text light"));
  text->Bold().Align(0.5f).Fill();
  note->At({1, 0}, {0, -70}, {text->Wanted().x + 48, 62});
  MoveLocal(note, {0, -26, 0}, 0.3f).Ease(Ease::OutBack).On(Clock::Real);
  Animate(note, 1, 0, 0.4f, [note](float alpha) { note->SetAlpha(alpha); }).Delay(0.9f).On(Clock::Real).Then([note] { note->Destroy(); });
}
