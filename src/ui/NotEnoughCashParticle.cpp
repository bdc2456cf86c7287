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
  static Ref<Surface> note;
  if (note) note->Destroy();
  Animate(button, 0, 1, 0.35f,
          [button](float part) {
            button->object->SetLocalPosition({std::sin(part * 18) * 9 * (1 - part), 0, 0});
          })
      .Ease(Ease::Linear)
      .On(Clock::Real);
  // Not in the button, whose list would cut it off.
  note = Ui::Root(Layer::Popups).Create<Surface>(Theme::Get("text bad"), 30);
  const Ref<Text> text = note->Create<Text>(reason, 34, Theme::Get("text light"));
  text->Bold().Align(0.5f).Fill();
  const float width = text->Wanted().x + 56;
  const Vec2 corner = Ui::ToUnits({button->Area().x + button->Area().width, button->Area().y});
  note->Shadow(12).At({0, 0}, {std::max(20.0f, corner.x - width), corner.y - 56}, {width, 68});
  MoveLocal(note, {0, -26, 0}, 0.3f).Ease(Ease::OutBack).On(Clock::Real);
  Animate(note, 1, 0, 0.4f, [note = note](float alpha) { note->SetAlpha(alpha); })
      .Delay(0.9f)
      .On(Clock::Real)
      .Then([note = note] { note->Destroy(); });
}
