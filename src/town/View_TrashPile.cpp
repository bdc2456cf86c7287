#include "town/View_TrashPile.h"

#include "engine/Texts.h"
#include "progression/PopulationLogicController.h"
#include "town/Person.h"
#include "town/TownMap.h"

void View_TrashPile::OnCreate() {
  // Larger trash on the plots of later chapters.
  const int id = trashPileData->uniqueId;
  heap = Add<Model>(fmt::format("pile{}", id < 5 ? 1 + id / 2 : id < 13 ? 3 : 4));
  object->SetLocalScale(Vec3{1, 1, 1} * TownMap::houseScale);
  object->SetLocalTurn({0, TownMap::Instance()->Plot(id).turn + float(id * 47 % 360), 0});
}

void View_TrashPile::Init() {
  trashPileData->OnTruckLoadedFromTrashPile.Add(this, &View_TrashPile::OnTruckLoadedFromPile);
  Show(trashPileData->totalTruckLoaded);
  // Only what can be cleared in this chapter draws the eye.
  if (trashPileData->isComplete || trashPileData->uniqueId > TrashPileData::Instance()->trashPileLimit) return;
  smoke = object->Parent()->Create<Particles>("stench");
  smoke->object->SetLocalPosition({0, 2, 0});
  UpdateParticle();
}

void View_TrashPile::UpdateParticle() {
  if (smoke) smoke->strength = Clamp01(1 - trashPileData->totalTruckLoaded / float(trashPileData->maxCount));
}

void View_TrashPile::Show(float tonsTaken) {
  const float left = Clamp01(1 - tonsTaken / float(trashPileData->maxCount));
  SetShown(left > 0);
  // It first gets lower, then narrower.
  object->SetLocalScale(Vec3{0.55f + 0.45f * left, 0.25f + 0.75f * left, 0.55f + 0.45f * left} * TownMap::houseScale);
}

void View_TrashPile::OnTruckLoadedFromPile() {
  if (!isLerpOn) previousTruckLoaded = trashPileData->previosTruckLoaded;
  isLerpOn = true;
  UpdateParticle();
  if (!trashPileData->isComplete || !smoke) return;
  smoke->Stop();
  smoke->DestroyWhenDone();
  smoke = {};
  // The piles of the first chapter had families beneath them.
  if (trashPileData->uniqueId < 5) trashPileData->Start(StartJump());
}

Routine View_TrashPile::StartJump() {
  const TownMap::Place plot = TownMap::Instance()->Plot(trashPileData->uniqueId);
  const int id = trashPileData->uniqueId;
  const Ref<TrashPileScript> pile = trashPileData;
  TrashPileData::Instance()->EnableRescueAlert(Tr("Housing", "family_" + std::to_string(id)));
  std::vector<Ref<Person>> family;
  for (int i = 0; i < 3; ++i) {
    const Ref<Person> person = pile->Create<Person>(id * 31 + i * 7);
    const Vec3 landing = TownMap::From(plot, {float(i - 1) * 3.2f, 0, 12.5f});
    const Vec3 start = pile->Position();
    person->SetPosition(start);
    person->object->LookAlong({0, 0, -1});
    Tweens::Run(person->object, 0.5f, [person, start, landing](float part) {
      person->SetPosition(Lerp(start, landing, part) + Vec3{0, 16 * part * (1 - part), 0});
    }).Ease(Ease::Linear);
    family.push_back(person);
    co_await GameSeconds(0.3f);
  }
  PopulationLogicController::UpdatePopulationCount();
  co_await GameSeconds(2.5f);
  const Vec3 door = TownMap::From(plot, {-3.2f, 0, 7.4f});
  for (const Ref<Person>& person : family) {
    const std::array way{person->Position(), door};
    person->follower->Go(Spline(way));
    person->follower->onEnd.Add(person.Get(), [person] { person->Destroy(); });
  }
}

void View_TrashPile::OnFrame() {
  if (!isLerpOn) return;
  previousTruckLoaded = MoveTowards(previousTruckLoaded, trashPileData->totalTruckLoaded, Time::Frame());
  isLerpOn = previousTruckLoaded != trashPileData->totalTruckLoaded;
  Show(previousTruckLoaded);
}
