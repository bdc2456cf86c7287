#include "ui/ParticleHandler.h"

#include "engine/Engine.h"
#include "ui/SoundController.h"
#include "ui/TOPHUD.h"
#include "ui/UIHandler.h"

// By currency, and by the kind of collecting, which follow the same order.
static constexpr const char* icons[] = {"cash", "gem", "biz", "moonstone"};
static constexpr TopView counters[] = {TopView::Cash, TopView::Gems, TopView::BizCash, TopView::MoonStone};
static_assert(std::size(icons) == EnumCount(Currency()) && std::size(counters) == EnumCount(CollectEffectType()));

static Ref<Widget> CounterOf(TopView view) { return UIHandler::Instance()->topHUD->Icon(view); }

static Ref<Image> MakeIcon(const std::string& icon, Vec2 at, float size, Layer layer = Layer::System) {
  const Ref<Image> image = Ui::Root(layer).Create<Image>(icon, Vec2{size, size});
  image->At({0.5f, 0.5f}, at, {size, size});
  return image;
}

// How icons burst out of a place and go on to their counter, each so many seconds after the one before.
struct Flight {
  float seconds = 1;
  float burst = 0, burstSeconds = 0;
  float gap = 0;
  Ease ease = Ease::OutQuad;
  float size = 76;
  // Icons fly over everything, but those that begin in town fly under the bars and panels.
  Layer layer = Layer::System;
  bool avoidsTexts = false;
};
static constexpr Flight collection{
    .seconds = 0.8f, .burst = 140, .burstSeconds = 0.3f, .gap = 0.1f, .ease = Ease::InBack, .avoidsTexts = true};
static constexpr Flight payment{.seconds = 1.4f, .burst = 100, .burstSeconds = 0.15f, .avoidsTexts = true};
static constexpr Flight earned{.seconds = 0.75f,
                               .burst = 34,
                               .burstSeconds = 0.12f,
                               .gap = 0.07f,
                               .ease = Ease::InQuad,
                               .size = 46,
                               .layer = Layer::Pins};
static constexpr Flight saving{.seconds = 0.5f, .burst = 100, .gap = 0.05f, .ease = Ease::InOutQuad};
static constexpr Flight trash{.seconds = 3};
static constexpr Flight key{.seconds = 1};

// The callback runs once, when the first icon arrives. A single icon means more and is larger.
static void Fly(const std::string& icon, int count, const Flight& flight, const ParticleHandler::Place& from,
                const Ref<Widget>& target, std::function<void()> callback) {
  if (!target) return;
  const Vec2 start = UIHandler::GetWorldToViewPortPoint(from), goal = UIHandler::GetWorldToViewPortPoint(target);
  const Vec3 way{goal.x - start.x, goal.y - start.y, 0};
  // How far the icons swerve to the left, along the edge of what the player is reading, yet within the window.
  const float aside = flight.avoidsTexts ? std::min(0.0f, -450 - (start.x + goal.x) / 2) : 0;
  const auto arrive = std::make_shared<std::function<void()>>(std::move(callback));
  for (int i = 0; i < count; ++i) {
    const Ref<Image> coin = MakeIcon(icon, start, count > 1 ? flight.size : 104, flight.layer);
    const float angle = 2 * float(M_PI) * float(i) / float(count), radius = flight.burst * (i % 2 == 0 ? 1 : 0.7f);
    coin->object->SetLocalScale({0.2f, 0.2f, 1});
    Scale(coin, 1, 0.25f).Ease(Ease::OutBack).On(Clock::Real);
    MoveLocal(coin, Vec3{std::cos(angle), std::sin(angle), 0} * radius, flight.burstSeconds)
        .Ease(Ease::OutCubic)
        .On(Clock::Real)
        .Then([=] {
          const float delay = flight.gap * float(i);
          Scale(coin, 0.7f, flight.seconds).Delay(delay).Ease(Ease::InQuad).On(Clock::Real);
          const auto move = [coin, from = coin->object->LocalPosition(), way, aside](float part) {
            coin->object->SetLocalPosition(Lerp(from, way, part) + Vec3{aside * 4 * part * (1 - part), 0, 0});
          };
          Animate(coin, 0, 1, flight.seconds, move).Ease(flight.ease).Delay(delay).On(Clock::Real).Then([=] {
            coin->Destroy();
            if (target && !HasTweens(target)) Scale(target, 1.3f, 0.07f).On(Clock::Real).Repeat(2, true);
            if (const auto done = std::exchange(*arrive, {})) done();
          });
        });
  }
}

static void Collect(CollectEffectType type, int count, const Flight& flight, const ParticleHandler::Place& from,
                    std::function<void()> callback) {
  SoundController::PlaySound(type == CollectEffectType::Moonstone ? SoundController::moonStoneCollectAudioSource
                                                                  : SoundController::cashcollection);
  Fly(icons[size_t(type)], count, flight, from, CounterOf(counters[size_t(type)]), std::move(callback));
}

void ParticleHandler::DisplayCollectionEffect(CollectEffectType type) { Collect(type, 10, collection, {}, {}); }

void ParticleHandler::PlayCashCollectparticle(const Place& from, std::function<void()> callback) {
  Collect(CollectEffectType::Cash, Engine::Get().random.Int(5, 10), payment, from, std::move(callback));
}

void ParticleHandler::PlayGemsCollectparticle(const Place& from, int count) {
  Collect(CollectEffectType::Gems, std::min(count, 10), payment, from, {});
}

void ParticleHandler::PlayEarnedCash(const Place& text) { Fly("cash", 3, earned, text, CounterOf(TopView::Cash), {}); }

void ParticleHandler::PlayTrashCollectparticle(const Place& from) {
  Fly("trash", 1, trash, from, CounterOf(TopView::Trash), {});
}

void ParticleHandler::PlayMissionKeyCollectParticle(const Place& from, const Ref<Widget>& target,
                                                    std::function<void()> action) {
  SoundController::PlaySound(SoundController::Trash_Chapter_start);
  Fly("key", 1, key, from, target, std::move(action));
}

void ParticleHandler::PlayMoonStoneCollectparticle(const Place& from, std::function<void()> callback) {
  SoundController::PlaySound(SoundController::moonStoneCollectAudioSource);
  Fly("moonstone", 1, key, from, CounterOf(TopView::MoonStone), std::move(callback));
}

void ParticleHandler::InstantiateparticleOnUpgrade(const Ref<Widget>& button, Currency paid) {
  const Vec2 middle = UIHandler::GetWorldToViewPortPoint(button);
  Random& random = Engine::Get().random;
  for (int i = 0; i < 6; ++i) {
    const float aside = (float(i) - 2.5f) * 62 + random.Float(-20, 20), height = random.Float(90, 190);
    const Ref<Image> coin = MakeIcon(icons[size_t(paid)], middle, random.Float(34, 50));
    Animate(coin, 0, 1, 0.6f,
            [=](float part) {
              coin->object->SetLocalPosition({aside * part, height * 3 * part * (part - 1.2f), 0});
              coin->SetAlpha(std::min(1.0f, 2.5f * (1 - part)));
            })
        .Ease(Ease::Linear)
        .On(Clock::Real)
        .Then([coin] { coin->Destroy(); });
  }
}

static Routine FlyWhenPanelsAreClosed(Ref<Widget> target) {
  co_await Until([] { return !UIHandler::Instance()->IsAnyBottomPanelOpen(); });
  SoundController::PlaySound(SoundController::cashcollection);
  Fly("cash", 10, saving, {}, target, {});
}

void CoinFlyEffectUI::PlayEffect(const Ref<Widget>& target) {
  UIHandler::Instance()->Start(FlyWhenPanelsAreClosed(target));
}
