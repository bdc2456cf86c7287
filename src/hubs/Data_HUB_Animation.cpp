#include "hubs/Data_HUB_Animation.h"

#include "hubs/BoatWorker.h"
#include "map/TownMap.h"

static constexpr int workerCount = 3;

void Data_HUB_Animation::OnCreate() {
  HubDock::OnCreate();
  const Ref<TownMap> map = TownMap::Instance();
  const Ref<Model> crane = Create<Model>("yard_crane");
  crane->object->SetLocalPosition({-16.7f, 0, -17.1f});
  crane->object->SetLocalTurn({0, -75, 0});
  crane->object->SetLocalScale(2.6f);
  crane->Part("load").SetShown(false);
  craneAnimator = crane->Add<Animator>("yard_crane");
  const Ref<Model> quay = Create<Model>("quay");
  quay->object->SetLocalPosition({-5, -0.6f, 32.5f});
  quay->object->SetLocalScale(TownMap::houseScale);
  // Each keeps to a way of his own and waits on it, so that nobody walks through another.
  for (int worker = 0; worker < workerCount; ++worker) {
    const Vec3 storage = map->PlaceAt(site, "worker takes boxes", worker),
               boat = map->PlaceAt(site, "worker loads boat", worker);
    object->Parent()->Create<BoatWorker>(this, BoatWorker::Points{Lerp(storage, boat, 0.15f), storage, boat});
  }
}

void Data_HUB_Animation::StartBoxMakeAnimation(int totalTon) {
  craneAnimator->Play("Trash_Hub_Crane_Dump");
  Start(MakeBoxes(totalTon, 3.4f));
}
