#include "town/MorningGifts.h"

#include "engine/Animator.h"
#include "engine/Particles.h"
#include "engine/Texts.h"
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

void MorningGifts::HideNext() {
  if (secret) std::exchange(secret, {})->object->Destroy();
  const std::vector<TownMap::Gift>& all = TownMap::Instance()->gifts;
  if (gifts.size() >= all.size()) return;
  const TownMap::Gift& next = all[gifts.size()];
  const float room = std::min(next.area.half.x, next.area.half.y);
  if (room == 0) return;
  secret = PutUp(next, "gift_secret");
  secret->object->name = "Secret";
  // The viewer looks along z and should read its question.
  secret->object->SetLocalTurn({0, 180, 0});
  secret->object->SetLocalScale(std::min(TownMap::houseScale, room / 3));
  secret->object->Add<WorldButton>(
      [] { TutorialHandler::UpgradeTutorial(TutorialType::CleanDumpWithName, Tr("morning_gifts", "gift_secret")); });
}

// A calendar that was turned back begins anew from there.
void MorningGifts::OnReturn(DateTime since) {
  const int today = DayOf(Time::Utc());
  if (today > (lastDay > 0 ? lastDay : DayOf(since))) PutUpNext();
  lastDay = today;
}

void MorningGifts::PutUpNext() {
  const std::vector<TownMap::Gift>& all = TownMap::Instance()->gifts;
  if (gifts.size() >= all.size()) return;
  const TownMap::Gift& next = all[gifts.size()];
  gifts.push_back(PutUp(next, next.model));
  HideNext();
  count = int(gifts.size());
  isNew = true;
}

Ref<Model> MorningGifts::Newest() const { return isNew && !gifts.empty() ? gifts.back() : Ref<Model>(); }

std::string MorningGifts::TextFor(const Ref<Model>& gift) { return Tr("morning_gifts", gift->Name()); }

void MorningGifts::ShowNewest() {
  const Ref<Model> gift = Newest();
  if (!gift) return;
  isNew = false;
  TownMoments::Begin();
  constexpr float near = 56;
  IsometricCameraTouchControl::Instance()->FocusOn(gift->Position(), near);
  // Then he has the whole town before him again, unless he looks at something else by now.
  After(Clock::Game, 5, [] {
    const Ref<IsometricCameraTouchControl> camera = IsometricCameraTouchControl::Instance();
    if (std::abs(camera->CurrentFOVValue() - near) < 0.1f && !UIHandler::IsPlayerBusy()) camera->GoHome();
  });
  After(Clock::Game, 1, [gift] {
    Puff("stars", gift->Shape().bounds.Center(), 2);
    Scale(gift, TownMap::houseScale * 1.12f, 0.16f).Then([gift] {
      Scale(gift, TownMap::houseScale, 0.5f).Ease(Ease::OutBounce);
    });
  });
}
