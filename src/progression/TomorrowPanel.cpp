/*
 * Fills the window about tomorrow's surprise and places the badge that leads to it. Fill asks
 * MorningGifts how things stand and settles on one of three states: something is ordered, offers
 * are open, or neither. That state sets the size of the pictures, the text below them and whether
 * cards follow. A card's pay button passes its gift to MorningGifts::Order and closes the window,
 * after which the badge's timer finds nothing awaiting an order and hides it.
 */
#include "progression/TomorrowPanel.h"

#include "economy/DataStructure.h"
#include "engine/ModelView.h"
#include "engine/Texts.h"
#include "town/OldPhoto.h"
#include "ui/BesideBuilding.h"
#include "ui/HudCorners.h"
#include "ui/TOPHUD.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"
#include "widgets/SmallWidgets.h"
#include "widgets/SpendButton.h"

static constexpr const char* texts = "morning_gifts";
// As it stands in town.
static constexpr float turn = 205;

void TomorrowPanel::AddBadge() {
  const Ref<Button> badge = UIHandler::Instance()->corners->AddBadge(BadgePlacements::TopRight, "");
  badge->object->name = "For tomorrow";
  badge->Create<ModelView>("gift_secret", Vec2{92, 92}, 180.0f)->At({0.5f, 0.45f}, {}, {92, 92});
  badge->onClick.Add(badge.Get(), [] { MorningGifts::Instance()->TellOfTomorrow(); });
  const Ref<MorningGifts> gifts = MorningGifts::Instance();
  // Asked once a second, so the badge may linger for a moment after an order.
  gifts->Every(Clock::Real, 0, 1, [badge, gifts = gifts.Get()] {
    // Always right below the store, whatever comes and goes beneath.
    badge->object->SetIndex(1);
    badge->SetShown(gifts->AwaitsOrder());
  });
}

void TomorrowPanel::Fill() {
  Add<BesideBuilding>();
  window->SetTitle(Tr(texts, "tomorrow"));
  const Ref<MorningGifts> gifts = MorningGifts::Instance();
  const MorningGifts::Gift* const ordered = gifts->Ordered();
  // An order rules out the cards, even if Offers() still lists something.
  const bool isOffering = !ordered && !gifts->Offers().empty();

  const Ref<Row> pictures = window->content->Create<Row>(0);
  // With an order two pictures of 450 share the row of 900; otherwise the secret has it alone.
  // While cards follow, the row is 100 lower.
  const Vec2 room{ordered ? 450.0f : 900.0f, isOffering ? 260.0f : 360.0f};
  pictures->SetSize({900, room.y});
  if (ordered) pictures->Create<ModelView>(ordered->model, room, turn);
  pictures->Create<ModelView>("gift_secret", room, 180.0f);

  // Offers()[0] may be read here only because isOffering has shown that the list isn't empty. A
  // free first offer decides the text before the photo is looked at.
  const std::string text = ordered      ? Tr(texts, "coming", MorningGifts::NameOf(ordered->model))
                           : isOffering ? Tr(texts, gifts->IsFree(*gifts->Offers()[0]) ? "choose_first"
                                                    : OldPhoto::IsWhole()              ? "choose_fair"
                                                                                       : "choose")
                                        : Tr(texts, "one_secret");
  window->content->Create<Text>(text, Theme::Size("body"))->Wrap().Align(0.5f).SetSize({900, 110});
  if (OldPhoto::IsWhole()) AddFair();
  if (const std::string story = OldPhoto::Latest(); !story.empty()) AddStory(story);
  if (!isOffering) return;
  const Ref<Row> offers = window->content->Create<Row>(18);
  // Room for three cards of 296 and two gaps of 18: 888 + 36 = 924.
  offers->SetSize({924, 490});
  for (const MorningGifts::Gift* gift : gifts->Offers()) AddOffer(*offers, *gift);
}

// Both counts become floats before the division: 5 of 20 fills a quarter, while whole numbers
// would give 0 until all stand.
void TomorrowPanel::AddFair() {
  const size_t stand = MorningGifts::Instance()->gifts.size(), all = TownMap::Instance()->gifts.size();
  const Ref<Gauge> ready = window->content->Create<Gauge>(Theme::Get("orange"));
  ready->SetSize({900, 56});
  ready->Set(float(stand) / float(all));
  ready->Create<Text>(Tr(texts, "fair", stand, all), Theme::Size("small"))->Bold().Align(0.5f).Fill();
}

void TomorrowPanel::AddStory(const std::string& line) {
  const Ref<Surface> bubble = window->content->Create<Surface>(Theme::Get("row"), 36);
  bubble->SetSize({900, 120});
  TutorialHandler::AddGuide(*bubble, 120, 10);
  bubble->Create<Text>(line, Theme::Size("small"), Theme::Get("text soft"))->Wrap().Fill(146, 8, 24, 8);
}

// The button's callbacks keep a reference to the gift, so it has to outlive the card. It must also
// be the very object that Offers() points to, not a copy, since validation compares addresses.
void TomorrowPanel::AddOffer(Widget& row, const MorningGifts::Gift& gift) {
  const Ref<Button> card = row.Create<Button>("row");
  card->object->name = gift.model;
  card->SetSize({296, 484});
  card->Create<ModelView>(gift.model, Vec2{236, 236}, turn)->At({0.5f, 0}, {0, 10}, {236, 236});
  const Ref<Text> name = card->Create<Text>(MorningGifts::NameOf(gift.model));
  name->Bold().Align(0.5f).At({0.5f, 0}, {0, 248}, {272, 50});
  FitText(name, Theme::Size("body"), 264);
  const Ref<Text> whose = card->Create<Text>(Tr(texts, gift.model + "_for"), 30, Theme::Get("text soft"));
  whose->Align(0.5f).At({0.5f, 0}, {0, 296}, {272, 36});
  FitText(whose, 30, 272);

  // In what clients pay for orders, which only come to a mayor who plays: a night's cash would buy all at once.
  const int price = MorningGifts::Instance()->IsFree(gift) ? 0 : gift.price;
  // A free gift gets no gauge, which also keeps a price of 0 out of the division. With 150 saved
  // towards 600 the gauge stands at 0.25.
  if (price > 0) {
    const Ref<Gauge> saved = card->Create<Gauge>();
    saved->At({0.5f, 0}, {0, 338}, {240, 16});
    Every(Clock::Real, 0, 0.5f,
          [saved, price] { saved->Set((DataStructure::Instance()->Balance(Currency::BizCash) / price).GetFloat()); });
  }
  // Made for a free gift too, with price 0, so both kinds are ordered in the same way.
  const Ref<SpendButton> pay = card->Create<BizSpendButtonController>(price, "Biz_morning_gift");
  pay->object->name = "Order " + gift.model;
  pay->At({0.5f, 1}, {0, -20}, {264, 104});
  // Nights of savings aren't spent by a tap on a picture: it only points to the price.
  card->onClick.Add(pay.Get(), [pay = pay.Get()] {
    // Grows and shrinks back once. Further taps during that time are ignored, as a second pulse
    // would start from a button already enlarged.
    if (!HasTweens(pay)) Scale(pay, 1.08f, 0.1f).On(Clock::Real).Repeat(2, true);
  });
  // A night may pass while the window is open.
  pay->externalValidation = [pay = pay.Get(), &gift] {
    return pay->IsAffordable() && std::ranges::count(MorningGifts::Instance()->Offers(), &gift) > 0;
  };
  pay->onValidationFail.Add(this, [] { TOPHUD::Explain(TopView::BizCash); });
  pay->onSuccess.Add(this, [this, &gift] {
    MorningGifts::Instance()->Order(gift);
    HideAndDestroy();
  });
}
