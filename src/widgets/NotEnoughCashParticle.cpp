#include "widgets/NotEnoughCashParticle.h"

#include "core/TriggerPointsManager.h"
#include "engine/Texts.h"

void NotEnoughCashParticle::Show(const Ref<Component>& where, Currency currency) {
  static constexpr const char* reasons[] = {"not_enough_cash", "not_enough_gems", "not_enough_biz",
                                            "not_enough_moonstones"};
  static_assert(std::size(reasons) == EnumCount(Currency()));
  ShowTextParticle(where, Tr("common", reasons[size_t(currency)]));
  if (currency == Currency::Money) TriggerPointsManager::FireTrigger("nr_cash");
}

void NotEnoughCashParticle::ShowMaxUpgradeParticle(const Ref<Component>& where) {
  FloatText(where, Tr("common", "fully_upgraded"), {.bubble = Theme::Get("green")});
}

void NotEnoughCashParticle::ShowNoAdEffectParticle(const Ref<Component>& where) {
  ShowTextParticle(where, Tr("common", "no_advert"));
}

void NotEnoughCashParticle::ShowTextParticle(const Ref<Component>& where, const std::string& text) {
  FloatText(where, text);
  if (!where->Find<Widget>()) return;
  Animate(where, 0, 1, 0.35f,
          [where](float part) {
            where->object->SetLocalPosition({std::sin(part * 18) * 9 * (1 - part), 0, 0});
          })
      .Ease(Ease::Linear)
      .On(Clock::Real);
}
