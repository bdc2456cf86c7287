#include "progression/TomorrowPanel.h"

#include "engine/ModelView.h"
#include "engine/Texts.h"
#include "progression/OfflineScreenLogicAndController.h"
#include "town/MorningGifts.h"
#include "ui/BesideBuilding.h"
#include "widgets/SpendButton.h"

static constexpr const char* texts = "morning_gifts";

void TomorrowPanel::Fill() {
  Add<BesideBuilding>();
  window->SetTitle(Tr(texts, "tomorrow"));
  const Ref<ModelView> picture = window->content->Create<ModelView>("gift_secret", Vec2{360, 360}, 180);
  picture->SetSize({900, 360});
  const Ref<MorningGifts> gifts = MorningGifts::Instance();
  const bool isWanted = gifts->IsHandWanted();
  const char* const text = isWanted ? "lend_a_hand" : gifts->secrets.size() > 1 ? "two_secrets" : "one_secret";
  window->content->Create<Text>(Tr(texts, text), Theme::Size("body"))->Wrap().Align(0.5f).SetSize({900, 110});
  if (!isWanted) return;
  constexpr float anHour = 60;
  // Who saves for it finds the same price in the evening.
  if (gifts->handPrice == 0)
    gifts->handPrice = OfflineScreenLogicAndController::Instance()->PayFor(anHour, false).RealValue();
  const IdleCurrency price = gifts->handPrice.Get();
  const Ref<SpendButton> help = window->content->Create<SpendButton>(Currency::Money, price, "Cash_morning_gift");
  help->SetSize({900, 140});
  help->SetLabel(Tr(texts, "help"));
  help->onSuccess.Add(this, [this] {
    MorningGifts::Instance()->LendAHand();
    HideAndDestroy();
  });
}
