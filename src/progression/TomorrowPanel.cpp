#include "progression/TomorrowPanel.h"

#include "engine/ModelView.h"
#include "engine/Texts.h"
#include "progression/OfflineScreenLogicAndController.h"
#include "ui/BesideBuilding.h"
#include "widgets/SmallWidgets.h"
#include "widgets/SpendButton.h"

static constexpr const char* texts = "morning_gifts";
// As it stands in town.
static constexpr float turn = 205;

void TomorrowPanel::Fill() {
  Add<BesideBuilding>();
  window->SetTitle(Tr(texts, "tomorrow"));
  const Ref<MorningGifts> gifts = MorningGifts::Instance();
  const MorningGifts::Gift* const ordered = gifts->Ordered();
  const bool isOffering = !ordered && !gifts->Offers().empty();

  const Ref<Row> pictures = window->content->Create<Row>(0);
  const Vec2 room{ordered ? 450.0f : 900.0f, isOffering ? 260.0f : 360.0f};
  pictures->SetSize({900, room.y});
  if (ordered) pictures->Create<ModelView>(ordered->model, room, turn);
  pictures->Create<ModelView>("gift_secret", room, 180.0f);

  const std::string text = ordered      ? Tr(texts, "coming", MorningGifts::NameOf(ordered->model))
                           : isOffering ? Tr(texts, "choose")
                                        : Tr(texts, "one_secret");
  window->content->Create<Text>(text, Theme::Size("body"))->Wrap().Align(0.5f).SetSize({900, 110});
  if (!isOffering) return;
  // Who saves for it finds the same price in the evening.
  if (gifts->handPrice == 0)
    gifts->handPrice = OfflineScreenLogicAndController::Instance()->PayFor(60, false).RealValue();
  const Ref<Row> offers = window->content->Create<Row>(18);
  offers->SetSize({924, 470});
  // One can be had today, one for a night's pay, and for the grandest he saves.
  constexpr std::array<float, 3> hours{1, 4, 10};
  for (size_t i = 0; i < std::min(hours.size(), gifts->Offers().size()); ++i)
    AddOffer(*offers, *gifts->Offers()[i], hours[i]);
}

void TomorrowPanel::AddOffer(Widget& row, const MorningGifts::Gift& gift, float hours) {
  const Ref<Button> card = row.Create<Button>("row");
  card->object->name = gift.model;
  card->SetSize({296, 460});
  card->Create<ModelView>(gift.model, Vec2{260, 260}, turn)->At({0.5f, 0}, {0, 16}, {260, 260});
  const Ref<Text> name = card->Create<Text>(MorningGifts::NameOf(gift.model));
  name->Bold().Align(0.5f).At({0.5f, 0}, {0, 282}, {272, 50});
  FitText(name, Theme::Size("body"), 272);

  const IdleCurrency price = MorningGifts::Instance()->handPrice * hours;
  const Ref<SpendButton> pay = card->Create<SpendButton>(Currency::Money, price, "Cash_morning_gift");
  pay->object->name = "Order " + gift.model;
  pay->At({0.5f, 1}, {0, -18}, {264, 104});
  // Whoever taps the picture means the same.
  card->onClick.Add(pay.Get(), [pay = pay.Get()] { pay->Click(); });
  pay->onSuccess.Add(this, [this, &gift] {
    MorningGifts::Instance()->Order(gift);
    HideAndDestroy();
  });
}
