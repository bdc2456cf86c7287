#include "progression/MoonStoneController.h"

#include "core/GameManager.h"
#include "economy/DataStructure.h"
#include "engine/Particles.h"
#include "progression/PrestigeHandler.h"
#include "services/PromotionView.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/Badge.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/ObjectParticleEffectHandler.h"
#include "ui/ParticleHandler.h"
#include "ui/TOPHUD.h"
#include "ui/UIHandler.h"

// In seconds of play.
static constexpr float frequency_min = 150, frequency_max = 250, display_time = 90;
static constexpr size_t moonStoneCount = 2;

void MoonStone::OnCreate() {
  Add<Model>("moonstone");
  object->name = "Moonstone";
  object->SetLocalScale(3.4f);
  worldButton = Add<WorldButton>([this] { OnClickOnStone(); });
  Create<Particles>("glints");
}

// It floats and turns.
void MoonStone::OnFrame() {
  age += Time::Frame();
  const Vec3 place = object->LocalPosition();
  object->SetLocalPosition({place.x, 1.1f + 0.5f * std::sin(age * 2.4f), place.z});
  object->SetLocalTurn({0, age * 70, 0});
}

void MoonStone::OnClickOnStone() {
  CollectAGS taken;
  taken.triggered_by = TriggeredBy::direct_widget;
  taken.source = Source::moonstone;
  taken.offer_type = "single";
  taken.offer_name = "moonstone_soft_E";
  MoonStoneController::Instance()->OnClickOnStone(this);
  taken.currency_moonstone = DataStructure::Instance()->moonStone();
  GameManager::Instance()->PassCollectAGSEventData(taken);
}

void MoonStoneController::OnFirstFrame() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
    UIHandler::Instance()->topHUD->View(TopView::MoonStone)->onClick.Add(this, [this] {
      if (!currentMoonStone.empty())
        IsometricCameraTouchControl::Instance()->FocusOn(currentMoonStone[0]->Position(), 60);
    });
    if (tutorials->moonStoneFTUE.IsDone()) {
      cycle = Start(StartMoonStoneAppearCountDown());
      return;
    }
    // In the first chapter the missions lead there.
    const auto begin = [tutorials] { tutorials->moonStoneFTUE.StartFTUE_Tutorial(); };
    if (PrestigeHandler::CurrentPrestigeLevel() > 0) After(Clock::Game, 30, begin);
    tutorials->onMoonStoneFTUE.Add(this, [this, begin] { After(Clock::Game, 15, begin); });
    tutorials->moonStoneFTUE.onDone.Add(this, [this] {
      if (!cycle.IsRunning()) cycle = Start(StartMoonStoneAppearCountDown());
    });
  });
}

static const std::vector<Vec3>& Places() {
  return TownMap::Instance()->moonstones.at(PrestigeHandler::CurrentPrestigeLevel() + 1);
}

Vec3 MoonStoneController::GetMoonStonePointForFTUE() const { return Places().at(0); }

void MoonStoneController::GenerateForMoonStoneForFTUE() { SpawnAndSetMoonStone(GetMoonStonePointForFTUE(), 0); }

Routine MoonStoneController::StartMoonStoneAppearCountDown() {
  Random& random = Engine::Get().random;
  while (true) {
    co_await GameSeconds(random.Float(frequency_min, frequency_max));
    std::vector<Vec3> places = Places();
    random.Shuffle(places);
    for (size_t i = 0; i < std::min(moonStoneCount, places.size()); ++i)
      SpawnAndSetMoonStone(places[i], 0.7f * float(i));
    moonStoneDisAppearTweener = After(Clock::Game, display_time, [this] { OnCompleteTimer(); });
    co_await Until([this] { return !moonStoneDisAppearTweener.IsRunning(); });
    co_await GameSeconds(3);
  }
}

// A meteor comes down; what is left of it can be tapped.
void MoonStoneController::SpawnAndSetMoonStone(Vec3 place, float delay) {
  const Ref<Model> meteor = Create<Model>("meteor");
  const Vec3 way{46, 74, -30};
  meteor->object->SetLocalScale(2.2f);
  meteor->object->SetLocalTurn({-22, 0, -32});
  meteor->SetPosition(place + way);
  meteor->SetEnabled(false);
  const Ref<MoonStone> stone = Create<MoonStone>();
  stone->SetPosition(place);
  stone->Hide();
  currentMoonStone.push_back(stone);
  Tweens::Run(this, 0.9f,
              [meteor, place, way](float part) {
                meteor->SetEnabled(true);
                meteor->SetPosition(place + way * (1 - part));
              })
      .Delay(delay)
      .Ease(Ease::InQuad)
      .Then([this, meteor, stone] {
        meteor->Destroy();
        if (!stone) return;
        stone->Show();
        ObjectParticleEffectHandler::Show(stone);
        UpdateMoonStoneIcon();
      });
}

void MoonStoneController::OnClickOnStone(const Ref<MoonStone>& stone) {
  if (std::erase(currentMoonStone, stone) == 0) return;
  const Ref<DataStructure> wallet = DataStructure::Instance();
  UIHandler::Instance()->topHUD->ShowView(TopView::MoonStone, true);
  wallet->UpdateMoonStone(1, false, false);
  ParticleHandler::PlayMoonStoneCollectparticle(stone, [wallet] { wallet->UpdateMoonStoneTextForcefully(); });
  stone->Destroy();
  UpdateMoonStoneIcon();
  // All are found.
  if (currentMoonStone.empty()) moonStoneDisAppearTweener.Stop();
}

void MoonStoneController::OnCompleteTimer() {
  for (const Ref<MoonStone>& stone : std::exchange(currentMoonStone, {})) stone->Destroy();
  UpdateMoonStoneIcon();
}

void MoonStoneController::UpdateMoonStoneIcon() {
  const Ref<TOPHUD> bar = UIHandler::Instance()->topHUD;
  const Ref<Button> counter = bar->View(TopView::MoonStone);
  Ref<Badge> badge = counter->object->FindBelow<Badge>();
  if (!badge) badge = counter->Create<Badge>();
  badge->Set(int(currentMoonStone.size()));
  if (!currentMoonStone.empty()) bar->ShowView(TopView::MoonStone, true);
}
