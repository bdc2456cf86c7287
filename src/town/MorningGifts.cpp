#include "town/MorningGifts.h"

#include "engine/Animator.h"
#include "engine/Particles.h"
#include "services/AnalyticsTimer.h"
#include "traffic/Sightseer.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/TownMoments.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"
#include "widgets/WorldButton.h"

// Who plays after midnight still has the same day.
static int DayOf(DateTime moment) {
  constexpr double endOfNight = 4 * 3600;
  return DateTime(moment - endOfNight).Day();
}

static const TownMap::Gift* GiftNamed(const std::string& model) {
  const std::vector<TownMap::Gift>& all = TownMap::Instance()->gifts;
  const auto found = std::ranges::find(all, model, &TownMap::Gift::model);
  return found == all.end() ? nullptr : &*found;
}

void MorningGifts::OnCreate() {
  const std::vector<Gift>& all = TownMap::Instance()->gifts;
  const std::vector<std::string> later = laterOnes;
  for (size_t i = 0; i < all.size() && int(i) < firstOnes; ++i) Open(all[i]);
  for (const std::string& name : later) {
    const Gift* const gift = GiftNamed(name);
    if (gift && !Stands(*gift)) Open(*gift);
  }
  Plan();
  // Who paid helpers before he could choose gets the first of what he can have now.
  const StoredFlag isHelped{"old_town", "morning_gift_is_helped"};
  if (isHelped && !offers.empty()) ordered = offers.front()->model;
  isHelped.RemoveSavedValue();
  ShowSites();
  if (AllStand()) InviteVisitors(0);
  Start(AskForOrders());
}

Ref<Model> MorningGifts::PutUp(const Gift& gift, const std::string& name) {
  const Ref<Model> model = Create<Model>(name);
  model->SetPosition(gift.position);
  model->object->SetLocalTurn({0, gift.turn, 0});
  model->object->SetLocalScale(TownMap::houseScale);
  const Ref<Animator> animator = model->Add<Animator>("morning_gifts");
  if (animator->Length(name) > 0) animator->Play(name);
  return model;
}

static void Jump(const Ref<Model>& thing) {
  if (HasTweens(thing)) return;
  const float size = thing->object->LocalScale().x;
  Scale(thing, size * 1.12f, 0.16f).Then([thing, size] { Scale(thing, size, 0.5f).Ease(Ease::OutBounce); });
}

void MorningGifts::Open(const Gift& gift) {
  const Ref<Model> thing = PutUp(gift, gift.model);
  gifts.push_back(thing);
  thing->object->name = NameOf(gift.model);
  thing->object->Add<WorldButton>([this, thing] { TellOf(thing); });
}

// First who put it up, and after some nights how it goes on.
void MorningGifts::TellOf(const Ref<Model>& gift) {
  const auto later = gifts.end() - std::ranges::find(gifts, gift);
  const std::string line = gift->Name() + (later <= 2 ? "" : later <= 8 ? "_2" : "_3");
  TutorialHandler::TellUntilRead(Tr("morning_gifts", line));
  Jump(gift);
}

bool MorningGifts::Stands(const Gift& gift) const {
  return std::ranges::any_of(gifts, [&](const Ref<Model>& standing) { return standing->Name() == gift.model; });
}

const TownMap::Gift* MorningGifts::Ordered() const { return GiftNamed(ordered); }

// Small, fine or grand.
static int Rank(const TownMap::Gift& gift) { return gift.price < 150 ? 0 : gift.price < 500 ? 1 : 2; }

void MorningGifts::Plan() {
  std::map<int, const Gift*> byRank;
  surprise = nullptr;
  for (const Gift& gift : TownMap::Instance()->gifts) {
    if (Stands(gift)) continue;
    const bool isOffered = gift.price > 0 && byRank.try_emplace(Rank(gift), &gift).second;
    if (!isOffered && !surprise) surprise = &gift;
  }
  // The last ones come by themselves, too.
  if (!surprise && !byRank.empty()) surprise = byRank.extract(byRank.begin()).mapped();
  offers.clear();
  for (const auto& [rank, gift] : byRank) offers.push_back(gift);
}

void MorningGifts::ShowSites() {
  // It may lead to one of these.
  tour.Stop();
  for (const Ref<Model>& site : std::exchange(sites, {})) site->object->Destroy();
  // The last one is no secret any more.
  const Gift* const workshop = surprise ? WorkshopFor(*surprise) : nullptr;
  if (surprise) sites.push_back(workshop ? PutUpCloth(*workshop) : PutUpSketch(*surprise));
  if (Ordered()) sites.push_back(PutUpSketch(*Ordered()));
  for (const Ref<Model>& site : sites) {
    site->object->name = "Tomorrow";
    site->object->Add<WorldButton>([this] { TellOfTomorrow(); });
  }
}

Ref<Model> MorningGifts::PutUpCloth(const Gift& place) {
  const Ref<Model> cloth = PutUp(place, "gift_secret");
  // The viewer looks along z and should read its question.
  cloth->object->SetLocalTurn({0, 180, 0});
  const float room = std::min(place.area.half.x, place.area.half.y);
  cloth->object->SetLocalScale(std::clamp(room / 3, 1.2f, TownMap::houseScale));
  return cloth;
}

Ref<Model> MorningGifts::PutUpSketch(const Gift& gift) {
  const Ref<Model> sketch = PutUp(gift, gift.model);
  sketch->SetTint({255, 255, 255, 205});
  return sketch;
}

const TownMap::Gift* MorningGifts::WorkshopFor(const Gift& gift) const {
  if (gift.area.half.x > 0) return &gift;
  const Gift* nearest = nullptr;
  const auto distance = [&](const Gift& place) { return (place.position - gift.position).Length(); };
  for (const Gift& place : TownMap::Instance()->gifts) {
    const bool isFree = place.area.half.x > 0 && !Stands(place) && &place != Ordered();
    if (isFree && (!nearest || distance(place) < distance(*nearest))) nearest = &place;
  }
  return nearest;
}

void MorningGifts::Order(const Gift& gift) {
  ordered = gift.model;
  hasOrdered = true;
  ShowSites();
  ShowAround({sites.back()});
}

// A calendar that was turned back begins anew from there.
void MorningGifts::OnReturn(DateTime since) {
  const int today = DayOf(Time::Utc());
  constexpr int most = 3;
  PassNights(std::min(most, today - (lastDay > 0 ? lastDay : DayOf(since))));
  lastDay = today;
}

void MorningGifts::PassNights(int nights) {
  if (!surprise || nights <= 0) return;
  const size_t before = gifts.size();
  const Gift* const order = Ordered();
  for (; nights > 0 && surprise; --nights) {
    if (surprise != order) Open(*surprise);
    Plan();
  }
  if (order) Open(*order);
  isNewestOrdered = order != nullptr;
  newOnes = int(gifts.size() - before);
  std::vector<std::string> later = laterOnes;
  for (size_t i = before; i < gifts.size(); ++i) later.push_back(gifts[i]->Name());
  laterOnes = later;
  ordered = "";
  isAsked = false;
  minutesBefore = AnalyticsTimer::TotalMinutes();
  Plan();
  ShowSites();
  InviteVisitors(gifts.size() - before);
}

// To the newest things. At the fair there is more to see, and one of them at many a place.
void MorningGifts::InviteVisitors(size_t newest) {
  if (visitors) visitors->Destroy();
  visitors = Create<Component>();
  const auto invite = [this](size_t number, int count) {
    const Gift& gift = *GiftNamed(gifts[number]->Name());
    if (gift.area.half.x > 0) Sightseer::Invite(*visitors, gift, int(number) * 3, count);
  };
  for (size_t i = gifts.size() - newest; i < gifts.size(); ++i) invite(i, 3);
  if (!AllStand()) return;
  for (size_t i = 0; i < gifts.size() - newest; i += 3) invite(i, 1);
  visitors->Every(Clock::Game, 2, 12, [this] {
    Puff("confetti", Engine::Get().random.Pick(gifts)->Position() + Vec3{0, 16, 0}, 2);
  });
}

bool MorningGifts::AwaitsOrder() const {
  const bool isKnown = isAsked || hasOrdered || !gifts.empty();
  return isKnown && !Ordered() && !offers.empty();
}

void MorningGifts::TellOfTomorrow() {
  isAsked = true;
  onTomorrowWanted.Raise();
}

std::vector<Ref<Model>> MorningGifts::News() const {
  return {gifts.rbegin(), gifts.rbegin() + std::clamp(newOnes.Get(), 0, int(gifts.size()))};
}

void MorningGifts::ShowNews() {
  std::vector<Ref<Model>> things = News();
  newOnes = 0;
  // What the next night brings comes last.
  if (!things.empty()) things.insert(things.end(), sites.begin(), sites.end());
  ShowAround(std::move(things));
}

void MorningGifts::ShowAround(std::vector<Ref<Model>> things) {
  tour.Stop();
  if (!things.empty()) tour = Start(Visit(std::move(things)));
}

static constexpr float near = 56;

static Routine LeadTo(Ref<Model> thing) {
  TownMoments::Begin();
  IsometricCameraTouchControl::Instance()->FocusOn(thing->Position(), near);
  co_await GameSeconds(1);
  // He may have ordered meanwhile, and another one stands there.
  if (!thing) co_return;
  Puff("stars", thing->Shape().bounds.Center(), 2);
  Jump(thing);
}

// Once a day, when he has played for a while and hasn't thought of it himself.
Routine MorningGifts::AskForOrders() {
  constexpr int aWhile = 10;
  const auto isDue = [this] {
    return !isAsked && !Ordered() && !offers.empty() && AnalyticsTimer::TotalMinutes() >= minutesBefore + aWhile;
  };
  while (true) {
    while (!isDue()) co_await RealSeconds(5);
    co_await UIHandler::WaitUntilIdle(3);
    if (!isDue()) continue;
    isAsked = true;
    co_await LeadTo(sites.front());
    TutorialHandler::LetGuideTell(Tr("morning_gifts", gifts.empty() ? "look" : "evening"));
  }
}

Routine MorningGifts::Visit(std::vector<Ref<Model>> things) {
  for (const Ref<Model>& thing : things) {
    co_await LeadTo(thing);
    co_await GameSeconds(3);
  }
  co_await GameSeconds(1);
  // Then he has the whole town before him again, unless he looks at something else by now.
  const Ref<IsometricCameraTouchControl> camera = IsometricCameraTouchControl::Instance();
  if (std::abs(camera->CurrentFOVValue() - near) < 0.1f && !UIHandler::IsPlayerBusy()) camera->GoHome();
}
