#include "town/View_TrashPile.h"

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
}

void View_TrashPile::OnFrame() {
  if (!isLerpOn) return;
  previousTruckLoaded = MoveTowards(previousTruckLoaded, trashPileData->totalTruckLoaded, Time::Frame());
  isLerpOn = previousTruckLoaded != trashPileData->totalTruckLoaded;
  Show(previousTruckLoaded);
}
