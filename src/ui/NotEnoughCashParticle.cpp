#include "ui/NotEnoughCashParticle.h"

#include "core/TriggerPointsManager.h"
#include "engine/Texts.h"

void NotEnoughCashParticle::Show(const Ref<Widget>& button, Currency currency) {
  const char* key = currency == Currency::Gems      ? "not_enough_gems"
                    : currency == Currency::BizCash ? "not_enough_biz"
                                                    : "not_enough_cash";
  Show(button, Tr("common", key));
  if (currency == Currency::Money) TriggerPointsManager::FireTrigger("nr_cash");
}

void NotEnoughCashParticle::Show(const Ref<Widget>& button, const std::string& reason) {
  Animate(button, 0, 1, 0.35f, [button](float part) {
    button->object->SetLocalPosition({std::sin(part * 18) * 9 * (1 - part), 0, 0});
  }).Ease(Ease::Linear).On(Clock::Real);
  ShowTextParticle(button, reason, Theme::Get("text bad"), 0.9f);
}

// It stands beside the button rather than in it, whose list would cut it off.
void NotEnoughCashParticle::ShowTextParticle(const Ref<Widget>& button, const std::string& text, Color color,
                                             float seconds) {
  static Ref<Surface> note;
  if (note) note->Destroy();
  note = Ui::Root(Layer::Popups).Create<Surface>(color, 30);
  const Ref<Text> words = note->Create<Text>(text, 34, Theme::Get("text light"));
  words->Bold().Align(0.5f).Fill();
  const float width = words->Wanted().x + 56;
  const Vec2 corner = Ui::ToUnits({button->Area().x + button->Area().width, button->Area().y});
  note->Shadow(12).At({0, 0}, {std::max(20.0f, corner.x - width), corner.y - 56}, {width, 68});
  note->Every(Clock::Real, 0.1f, 0.1f, [note = note, button] {
    if (!button || !button->IsVisible()) note->Destroy();
  });
  MoveLocal(note, {0, -26, 0}, 0.3f).Ease(Ease::OutBack).On(Clock::Real);
  Animate(note, 1, 0, 0.4f, [note = note](float alpha) { note->SetAlpha(alpha); })
      .Delay(seconds)
      .On(Clock::Real)
      .Then([note = note] { note->Destroy(); });
}
