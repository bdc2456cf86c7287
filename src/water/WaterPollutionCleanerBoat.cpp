#include "water/WaterPollutionCleanerBoat.h"

#include "town/TownMap.h"
#include "town/Wake.h"
#include "water/WaterMunicipalityLogicController.h"
#include "water/WaterPollutionMovementManager.h"

static UpgradeLine& Speed() { return WaterMunicipalityLogicController::Instance()->currentWaterMunicipalityData.speed; }

WaterPollutionCleanerBoat::WaterPollutionCleanerBoat() : FleetTruck("boat", &Speed()) { truckSpeed = 4; }

// Nobody on a street is in its way, and it passes other boats.
void WaterPollutionCleanerBoat::OnCreate() {
  BaseTruck::OnCreate();
  object->SetLocalScale(TownMap::houseScale);
  Add<Wake>(follower, 3.6f, 4.0f);
  Speed().onLevelUp.Add(this, [this] { PlayParticleOnSpeedUpgrade(); });
}

void WaterPollutionCleanerBoat::SetOut(bool isOut) {
  collider->SetEnabled(false);
  if (isOut) return;
  const Ref<WaterPollutionMovementManager> harbour = WaterPollutionMovementManager::Instance();
  SetPosition(harbour->Mooring(truckIndex));
  ShowLoad(false);
}

void WaterPollutionCleanerBoat::OnFrame() {
  const float time = float(Time::Now(Clock::Game)) * 2 + float(truckIndex);
  ModelPart whole(body, 0);
  whole.SetOffset({0, 0.07f * std::sin(time), 0});
  whole.SetTurn({1.5f * std::sin(0.8f * time), 0, 2.5f * std::cos(0.9f * time)});
}

std::vector<Spline> WaterPollutionCleanerBoat::FindWays() {
  constexpr float bend = 12, beforeTheTrash = 4;
  const Ref<WaterPollutionMovementManager> harbour = WaterPollutionMovementManager::Instance();
  target = harbour->next.patch;
  std::vector<Vec3> way = harbour->next.way;
  way.insert(way.begin(), harbour->Mooring(truckIndex));
  const Vec3 last = way.back() - way[way.size() - 2];
  if (last.Length() > 2 * beforeTheTrash) way.back() = way.back() - last.Normalized() * beforeTheTrash;
  const Spline there(way, bend);
  return {there, there.Reversed()};
}

Routine WaterPollutionCleanerBoat::Load() {
  constexpr float seconds = 10;
  target->SetCollected(seconds);
  ShowLoad(true);
  FillBed(0.1f, 1, seconds);
  ModelPart scoop = body->Part("scoop");
  Animate(this, 0, 1, 2, [scoop](float down) mutable { scoop.SetTurn({28 * down, 0, 0}); }).Repeat(5, true);
  co_await GameSeconds(seconds);
  TurnAlong(this, listOfPath[1].DirectionAt(0), 3).Ease(Ease::InOutSine);
  co_await GameSeconds(3);
}

Routine WaterPollutionCleanerBoat::Unload() {
  FillBed(1, 0.1f, 1.5f);
  co_await GameSeconds(1.5f);
  WaterMunicipalityLogicController::Instance()->OnTripDone();
  TurnAlong(this, listOfPath[0].DirectionAt(0), 2).Ease(Ease::InOutSine);
  co_await GameSeconds(2);
}
