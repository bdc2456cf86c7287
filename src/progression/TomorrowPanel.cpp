#include "progression/TomorrowPanel.h"

#include "economy/DataStructure.h"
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
                           : isOffering ? Tr(texts, gifts->IsFree(*gifts->Offers()[0]) ? "choose_first" : "choose")
                                        : Tr(texts, "one_secret");
  window->content->Create<Text>(text, Theme::Size("body"))->Wrap().Align(0.5f).SetSize({900, 110});
  if (!isOffering) return;
  const Ref<Row> offers = window->content->Create<Row>(18);
  offers->SetSize({924, 490});
  for (const MorningGifts::Gift* gift : gifts->Offers()) AddOffer(*offers, *gift);
}

// By the tons that a night pays for. In a chapter's first minutes, when they are few, it would cost next to nothing.
static double PayForAnHour() {
  constexpr double fewTons = 100;
  const double tons = std::clamp(DataStructure::Instance()->totalTrashTonCollected().RealValue(), 1.0, fewTons);
  return OfflineScreenLogicAndController::Instance()->PayFor(60 * fewTons / tons, false).RealValue();
}

// Who saves for longer than a day finds the same price then, too; only when he earns far more, it follows slowly.
static IdleCurrency PriceOf(const MorningGifts::Gift& gift) {
  const Ref<MorningGifts> gifts = MorningGifts::Instance();
  if (gifts->IsFree(gift)) return 0;
  // The first day has no morning, and a new chapter begins with less.
  if (const double now = PayForAnHour(); gifts->hourPrice == 0 || now < gifts->hourPrice) gifts->hourPrice = now;
  const double today = gifts->hourPrice * gift.minutes / 60;
  const StoredValue<std::map<std::string, double>> told{"old_town", "morning_gift_prices"};
  std::map<std::string, double> prices = told;
  double& price = prices.try_emplace(gift.model, today).first->second;
  price = std::clamp(price, today / 3, today);
  told = prices;
  // "1.2M" is remembered sooner than "1.18M".
  const double digit = std::pow(10, std::floor(std::log10(price)) - 1);
  return std::floor(price / digit) * digit;
}

void TomorrowPanel::SettlePrices() {
  const Ref<MorningGifts> gifts = MorningGifts::Instance();
  gifts->hourPrice = 0;
  for (const MorningGifts::Gift* gift : gifts->Offers()) PriceOf(*gift);
}

void TomorrowPanel::AddOffer(Widget& row, const MorningGifts::Gift& gift) {
  const Ref<Button> card = row.Create<Button>("row");
  card->object->name = gift.model;
  card->SetSize({296, 484});
  card->Create<ModelView>(gift.model, Vec2{250, 250}, turn)->At({0.5f, 0}, {0, 16}, {250, 250});
  const Ref<Text> name = card->Create<Text>(MorningGifts::NameOf(gift.model));
  name->Bold().Align(0.5f).At({0.5f, 0}, {0, 270}, {272, 50});
  FitText(name, Theme::Size("body"), 264);

  const IdleCurrency price = PriceOf(gift);
  if (price > 0) {
    const Ref<Gauge> saved = card->Create<Gauge>();
    saved->At({0.5f, 0}, {0, 324}, {240, 18});
    Every(Clock::Real, 0, 0.5f,
          [saved, price] { saved->Set((DataStructure::Instance()->Balance(Currency::Money) / price).GetFloat()); });
  }
  const Ref<SpendButton> pay = card->Create<SpendButton>(Currency::Money, price, "Cash_morning_gift");
  pay->object->name = "Order " + gift.model;
  pay->At({0.5f, 1}, {0, -20}, {264, 104});
  // Nights of savings aren't spent by a tap on a picture: it only points to the price.
  card->onClick.Add(pay.Get(), [pay = pay.Get()] {
    if (!HasTweens(pay)) Scale(pay, 1.08f, 0.1f).On(Clock::Real).Repeat(2, true);
  });
  // A night may pass while the window is open.
  pay->externalValidation = [&gift] { return std::ranges::count(MorningGifts::Instance()->Offers(), &gift) > 0; };
  pay->onSuccess.Add(this, [this, &gift] {
    MorningGifts::Instance()->Order(gift);
    HideAndDestroy();
  });
}
