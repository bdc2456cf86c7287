#include "town/MorningGifts.h"

#include "engine/Animator.h"
#include "engine/Particles.h"
#include "engine/Texts.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/TownMoments.h"
#include "ui/UIHandler.h"
#include "widgets/WorldButton.h"

// Who plays after midnight still has the same day.
static int DayOf(DateTime moment) {
  constexpr double endOfNight = 4 * 3600;
  return DateTime(moment - endOfNight).Day();
}

void MorningGifts::OnCreate() {
  for (const TownMap::Gift& gift : TownMap::Instance()->gifts) {
    if (int(gifts.size()) < count) gifts.push_back(PutUp(gift, gift.model));
  }
  HideNext();
}

Ref<Model> MorningGifts::PutUp(const TownMap::Gift& gift, const std::string& name) {
  const Ref<Model> model = Create<Model>(name);
  model->SetPosition(gift.position);
  model->object->SetLocalTurn({0, gift.turn, 0});
  model->object->SetLocalScale(TownMap::houseScale);
  const Ref<Animator> animator = model->Add<Animator>("morning_gifts");
  if (animator->Length(name) > 0) animator->Play(name);
  return model;
}

// Over streets and water nothing can stand: that is built where there is room until something else comes.
static const TownMap::Gift& WorkshopFor(size_t number) {
  const std::vector<TownMap::Gift>& all = TownMap::Instance()->gifts;
  const auto distance = [&](const TownMap::Gift& place) {
    return place.area.half.x > 0 ? (place.position - all[number].position).Length() : 1e9f;
  };
  // The one after it may have a cloth of its own.
  const size_t later = std::min(number + 2, all.size() - 1);
  return all[number].area.half.x > 0 ? all[number]
                                     : *std::ranges::min_element(all.begin() + long(later), all.end(), {}, distance);
}

void MorningGifts::HideNext() {
  // It may lead to one of these.
  tour.Stop();
  for (const Ref<Model>& secret : std::exchange(secrets, {})) secret->object->Destroy();
  for (size_t i = 0; i < CountNext(); ++i) {
    const TownMap::Gift& place = WorkshopFor(gifts.size() + i);
    const Ref<Model> secret = PutUp(place, "gift_secret");
    secret->object->name = "Secret";
    // The viewer looks along z and should read its question.
    secret->object->SetLocalTurn({0, 180, 0});
    const float room = std::min(place.area.half.x, place.area.half.y);
    secret->object->SetLocalScale(std::clamp(room / 3, 1.2f, TownMap::houseScale));
    secret->object->Add<WorldButton>([this] { onSecretTapped.Raise(); });
    secrets.push_back(secret);
  }
}

size_t MorningGifts::CountNext() const {
  return std::min<size_t>(isHelped ? 2 : 1, TownMap::Instance()->gifts.size() - gifts.size());
}

bool MorningGifts::IsHandWanted() const { return !isHelped && gifts.size() + 1 < TownMap::Instance()->gifts.size(); }

void MorningGifts::LendAHand() {
  isHelped = true;
  HideNext();
  ShowAround({secrets.back()});
}

// A calendar that was turned back begins anew from there.
void MorningGifts::OnReturn(DateTime since) {
  const int today = DayOf(Time::Utc());
  if (today > (lastDay > 0 ? lastDay : DayOf(since))) PassNight();
  lastDay = today;
}

void MorningGifts::PassNight() {
  const size_t ready = CountNext();
  if (ready == 0) return;
  for (size_t i = 0; i < ready; ++i) {
    const TownMap::Gift& next = TownMap::Instance()->gifts[gifts.size()];
    gifts.push_back(PutUp(next, next.model));
  }
  count = int(gifts.size());
  newOnes = int(ready);
  isHelped = false;
  handPrice = 0;
  HideNext();
}

Ref<Model> MorningGifts::Newest() const { return newOnes > 0 && !gifts.empty() ? gifts.back() : Ref<Model>(); }

std::string MorningGifts::TextFor(const Ref<Model>& gift) { return Tr("morning_gifts", gift->Name()); }

void MorningGifts::ShowNewest() {
  const size_t fresh = std::min(size_t(newOnes.Get()), gifts.size());
  newOnes = 0;
  // That of which he was told comes first, and what the next night brings last.
  std::vector<Ref<Model>> things(gifts.rbegin(), gifts.rbegin() + long(fresh));
  if (fresh > 0) things.insert(things.end(), secrets.begin(), secrets.end());
  ShowAround(std::move(things));
}

void MorningGifts::ShowAround(std::vector<Ref<Model>> things) {
  tour.Stop();
  if (!things.empty()) tour = Start(Visit(std::move(things)));
}

Routine MorningGifts::Visit(std::vector<Ref<Model>> things) {
  constexpr float near = 56;
  for (const Ref<Model>& thing : things) {
    TownMoments::Begin();
    IsometricCameraTouchControl::Instance()->FocusOn(thing->Position(), near);
    co_await GameSeconds(1);
    const float size = thing->object->LocalScale().x;
    Puff("stars", thing->Shape().bounds.Center(), 2);
    Scale(thing, size * 1.12f, 0.16f).Then([thing, size] { Scale(thing, size, 0.5f).Ease(Ease::OutBounce); });
    co_await GameSeconds(3);
  }
  co_await GameSeconds(1);
  // Then he has the whole town before him again, unless he looks at something else by now.
  const Ref<IsometricCameraTouchControl> camera = IsometricCameraTouchControl::Instance();
  if (std::abs(camera->CurrentFOVValue() - near) < 0.1f && !UIHandler::IsPlayerBusy()) camera->GoHome();
}
