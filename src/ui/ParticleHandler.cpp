#include "ui/ParticleHandler.h"

#include "engine/Engine.h"
#include "ui/SoundController.h"
#include "ui/TOPHUD.h"
#include "ui/UIHandler.h"

static Ref<Widget> CounterOf(TopView view) { return UIHandler::Instance()->topHUD->Icon(view); }

static Ref<Image> MakeIcon(const std::string& icon, Vec2 at, float size) {
  const Ref<Image> image = Ui::Root(Layer::System).Create<Image>(icon, Vec2{size, size});
  image->At({0.5f, 0.5f}, at, {size, size});
  return image;
}

// Several spread out around the place first and leave one after the other; a single one, which means more, takes its time. The callback
// runs once, when the first arrives.
static void Fly(const std::string& icon, int count, float seconds, const ParticleHandler::Place& from, const Ref<Widget>& target,
                std::function<void()> callback) {
  if (!target) return;
  const Vec2 start = UIHandler::GetWorldToViewPortPoint(from), goal = UIHandler::GetWorldToViewPortPoint(target);
  const Vec3 way{goal.x - start.x, goal.y - start.y, 0};
  const auto arrive = std::make_shared<std::function<void()>>(std::move(callback));
  for (int i = 0; i < count; ++i) {
    const Ref<Image> coin = MakeIcon(icon, start, count > 1 ? 76 : 104);
    const float angle = 2 * float(M_PI) * float(i) / float(count), radius = count > 1 ? Engine::Get().random.Float(70, 150) : 0;
    coin->object->SetLocalScale({0.2f, 0.2f, 1});
    Scale(coin, 1, 0.25f).Ease(Ease::OutBack).On(Clock::Real);
    MoveLocal(coin, Vec3{std::cos(angle), std::sin(angle), 0} * radius, 0.3f).Ease(Ease::OutCubic).On(Clock::Real).Then([=] {
      const float delay = 0.06f * float(i);
      Scale(coin, 0.7f, seconds).Delay(delay).Ease(Ease::InQuad).On(Clock::Real);
      MoveLocal(coin, way, seconds).Ease(Ease::InBack).Delay(delay).On(Clock::Real).Then([=] {
        coin->Destroy();
        if (target && !HasTweens(target)) Scale(target, 1.3f, 0.07f).On(Clock::Real).Repeat(2, true);
        if (const auto done = std::exchange(*arrive, {})) done();
      });
    });
  }
}

void ParticleHandler::DisplayCollectionEffect(CollectEffectType type, const Place& from, std::function<void()> callback) {
  static constexpr std::pair<const char*, TopView> kinds[] = {
      {"cash", TopView::Cash}, {"gem", TopView::Gems}, {"biz", TopView::BizCash}, {"moonstone", TopView::MoonStone}};
  const auto& [icon, view] = kinds[size_t(type)];
  SoundController::PlaySound(type == CollectEffectType::Moonstone ? SoundController::moonStoneCollectAudioSource
                                                                  : SoundController::cashcollection);
  Fly(icon, Engine::Get().random.Int(6, 10), 0.7f, from, CounterOf(view), std::move(callback));
}

void ParticleHandler::PlayCashCollectparticle(const Place& from, std::function<void()> callback) {
  DisplayCollectionEffect(CollectEffectType::Cash, from, std::move(callback));
}

void ParticleHandler::PlayTrashCollectparticle(const Place& from) { Fly("trash", 1, 1.4f, from, CounterOf(TopView::Trash), {}); }

void ParticleHandler::PlayMissionKeyCollectParticle(const Place& from, const Ref<Widget>& target, std::function<void()> action) {
  SoundController::PlaySound(SoundController::Trash_Chapter_start);
  Fly("key", 1, 1, from, target, std::move(action));
}

void ParticleHandler::InstantiateparticleOnUpgrade(const Ref<Widget>& button, Currency paid) {
  static constexpr const char* icons[] = {"cash", "gem", "biz", "moonstone"};
  const Vec2 middle = UIHandler::GetWorldToViewPortPoint(button);
  Random& random = Engine::Get().random;
  for (int i = 0; i < 6; ++i) {
    const float aside = (float(i) - 2.5f) * 62 + random.Float(-20, 20), height = random.Float(90, 190);
    const Ref<Image> coin = MakeIcon(icons[size_t(paid)], middle, random.Float(34, 50));
    Animate(coin, 0, 1, 0.6f, [=](float part) {
      coin->object->SetLocalPosition({aside * part, height * 3 * part * (part - 1.2f), 0});
      coin->SetAlpha(std::min(1.0f, 2.5f * (1 - part)));
    }).Ease(Ease::Linear).On(Clock::Real).Then([coin] { coin->Destroy(); });
  }
}

static Routine FlyWhenPanelsAreClosed(Ref<Widget> target) {
  co_await Until([] { return !UIHandler::Instance()->IsAnyBottomPanelOpen(); });
  SoundController::PlaySound(SoundController::cashcollection);
  Fly("cash", 10, 0.5f, {}, target, {});
}

void CoinFlyEffectUI::PlayEffect(const Ref<Widget>& target) { UIHandler::Instance()->Start(FlyWhenPanelsAreClosed(target)); }
