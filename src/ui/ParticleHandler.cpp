#include "ui/ParticleHandler.h"

#include "engine/Engine.h"
#include "ui/SoundController.h"
#include "ui/TOPHUD.h"
#include "ui/UIHandler.h"

static Ref<Widget> CounterOf(TopView view) { return UIHandler::Instance()->topHUD->Icon(view); }

void ParticleHandler::DisplayCollectionEffect(CollectEffectType type, const Place& from, std::function<void()> callback) {
  static constexpr std::pair<const char*, TopView> kinds[] = {
      {"cash", TopView::Cash}, {"gem", TopView::Gems}, {"biz", TopView::BizCash}, {"moonstone", TopView::MoonStone}};
  const auto& [icon, view] = kinds[size_t(type)];
  Fly(icon, Engine::Get().random.Int(5, 10), from, CounterOf(view), std::move(callback));
}

void ParticleHandler::PlayCashCollectparticle(const Place& from, std::function<void()> callback) {
  DisplayCollectionEffect(CollectEffectType::Cash, from, std::move(callback));
}

void ParticleHandler::PlayTrashCollectparticle(const Place& from) { Fly("trash", 1, from, CounterOf(TopView::Trash)); }

void ParticleHandler::PlayMissionKeyCollectParticle(const Place& from, const Ref<Widget>& target, std::function<void()> action) {
  Fly("key", 1, from, target, std::move(action));
}

void ParticleHandler::Fly(const std::string& icon, int count, const Place& from, const Ref<Widget>& target, std::function<void()> callback) {
  if (!target) return;
  SoundController::PlaySound(SoundController::cashcollection);
  const Vec2 start = UIHandler::GetWorldToViewPortPoint(from), goal = UIHandler::GetWorldToViewPortPoint(target);
  const auto arrive = std::make_shared<std::function<void()>>(std::move(callback));
  for (int i = 0; i < count; ++i) {
    const Ref<Image> coin = Ui::Root(Layer::System).Create<Image>(icon, Vec2{72, 72});
    coin->At({0.5f, 0.5f}, start, {72, 72});
    const float angle = 2 * float(M_PI) * float(i) / float(count), radius = count > 1 ? Engine::Get().random.Float(60, 130) : 0;
    const Vec3 burst{radius * std::cos(angle), radius * std::sin(angle), 0}, way{goal.x - start.x, goal.y - start.y, 0};
    const float delay = 0.05f * float(i);
    MoveLocal(coin, burst, 0.25f).Ease(Ease::OutCubic).On(Clock::Real).Then([=] {
      MoveLocal(coin, way, 0.7f).Ease(Ease::InQuad).Delay(delay).On(Clock::Real).Then([=] {
        coin->Destroy();
        if (target && !HasTweens(target)) Scale(target, 1.25f, 0.08f).On(Clock::Real).Repeat(2, true);
        if (const auto done = std::exchange(*arrive, {})) done();
      });
      Scale(coin, 0.7f, 0.7f).Delay(delay).On(Clock::Real);
    });
  }
}

static Routine FlyWhenPanelsAreClosed(Ref<Widget> target) {
  co_await Until([&] { return !UIHandler::Instance()->IsAnyBottomPanelOpen(); });
  ParticleHandler::Fly("cash", 10, {}, target);
}

void ParticleHandler::PlayPiggyBankEffect(const Ref<Widget>& target) { UIHandler::Instance()->Start(FlyWhenPanelsAreClosed(target)); }
