#include "water/WaterTrashPatch.h"

#include "map/TownMap.h"

static constexpr float size = 1.5f * TownMap::houseScale;

void WaterTrashPatch::OnCreate() {
  home = Position();
  murk = Create<Model>("river_murk");
  murk->SetAlpha(0.4f);
  trash = Create<Model>(dataForSave.index % 2 == 0 ? "river_trash1" : "river_trash2");
  ducks = Create<Model>("ducks");
  ducks->object->SetLocalScale(TownMap::personScale);
  // The murky water lies along the river, while the trash on it turns freely.
  object->SetLocalTurn({0, -8.0f * float(dataForSave.index % 3) - TownMap::Instance()->roads.turn, 0});
  Show(dataForSave.isCollected ? 0 : 1);
  if (!dataForSave.isCollected) return;
  StartTimer(dataForSave.remainingTimer > 0 ? dataForSave.remainingTimer : resetPatchCounter);
}

float WaterTrashPatch::Phase() const { return float(Time::Now(Clock::Game)) * 0.3f + 2.1f * float(dataForSave.index); }

// The trash turns slowly and wanders up and down the river a little, each patch in its own time.
void WaterTrashPatch::OnFrame() {
  if (!trash->IsShown()) return;
  object->SetPosition(home + RightOf(object->World().Forward()) * (2.5f * std::sin(Phase())));
}

void WaterTrashPatch::OnSeen() {
  if (!trash->IsShown()) return Swim();
  const float time = Phase();
  trash->object->SetLocalPosition({0, 0.12f * std::sin(5 * time), 0});
  trash->object->SetLocalTurn(
      {2 * std::sin(4 * time), 67.0f * float(dataForSave.index) + 25 * std::sin(0.4f * time), 2 * std::cos(3 * time)});
}

// Where the water is clean ducks swim their rounds, once the boat has gone.
void WaterTrashPatch::Swim() {
  constexpr float boatIsGone = 25;
  ducks->SetShown(dataForSave.index % 2 == 0 && dataForSave.remainingTimer < resetPatchCounter - boatIsGone);
  const float angle = float(Time::Now(Clock::Game)) * 0.25f + float(dataForSave.index);
  ducks->object->SetLocalPosition({5 * std::sin(angle), 0.05f, 3 * std::cos(angle)});
  ducks->object->SetLocalTurn({0, Degrees(std::atan2(5 * std::cos(angle), -3 * std::sin(angle))), 0});
}

void WaterTrashPatch::Show(float part) {
  ducks->Hide();
  trash->SetShown(part > 0);
  murk->SetShown(part > 0);
  trash->object->SetLocalScale(size * part);
  murk->object->SetLocalScale({0.7f * size * part, 1, 0.4f * size * part});
}

void WaterTrashPatch::SetCollected(float seconds) {
  dataForSave.isCollected = true;
  Animate(this, 1, 0, seconds, [this](float part) { Show(part); }).Ease(Ease::Linear);
  StartTimer(resetPatchCounter);
}

void WaterTrashPatch::StartTimer(float seconds) {
  timer.remainTime = dataForSave.remainingTimer = seconds;
  timer.onTimerRunning = [this] { dataForSave.remainingTimer = timer.remainTime; };
  timer.onTimerComplet = [this] { SetActivePatch(); };
  GlobalTimerHandler::Instance()->AddTimer(timer);
}

void WaterTrashPatch::SetActivePatch() {
  dataForSave.isCollected = isAssignForBoat = false;
  dataForSave.remainingTimer = 0;
  Animate(this, 0, 1, 4, [this](float part) { Show(part); });
}
