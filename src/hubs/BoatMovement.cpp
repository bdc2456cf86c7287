#include "hubs/BoatMovement.h"

#include "map/TownMap.h"
#include "traffic/Wake.h"
#include "widgets/SmallBehaviours.h"

void HubBoxes::OnCreate() {
  model = Add<Model>("hub_boxes");
  for (int box = 1; box <= mostShown; ++box) model->Part(fmt::format("box{}", box)).SetShown(false);
}

void HubBoxes::Show(int next) {
  next = std::clamp(next, 0, mostShown);
  for (; count > next; --count) model->Part(fmt::format("box{}", count)).SetShown(false);
  while (count < next) {
    ModelPart box = model->Part(fmt::format("box{}", ++count));
    box.SetShown(true);
    Animate(this, 1, 0, 0.35f, [box](float height) mutable {
      box.SetOffset({0, 2.5f * height, 0});
    }).Ease(Ease::InQuad);
  }
}

void BoatMovement::OnCreate() {
  const Ref<Model> model = Create<Model>("cargo_boat");
  model->object->SetLocalScale(TownMap::houseScale);
  model->Part("load").SetShown(false);
  model->Add<FloatingObject>(0.15f);
  boxInBoat = model->Create<HubBoxes>();
  boxInBoat->object->SetLocalPosition({0, 1.4f, 0.6f});
  follower = Add<Follower>();
  follower->SetEnabled(false);
  follower->Go(Spline(TownMap::Instance()->Way(hub + ": boats come"), 40));
  Add<Wake>(follower, 7.5f, 11.0f);
}

// The boat comes quickly from afar and slows down before the quay.
void BoatMovement::OnFrame() {
  constexpr float secondsAtLeast = 5;
  if (!isEntryPath || come == 1) return;
  come = std::min({1.0f, std::max(come, lerp), come + Time::Frame() / secondsAtLeast});
  follower->SetPart(Apply(Ease::OutCubic, come));
}

// The boat turns while it drifts away from the quay, to the second point of its way.
void BoatMovement::StartNextPath() {
  constexpr float secondsToDrift = 5, secondsToTurn = 7, seconds = 20;
  isEntryPath = false;
  const std::vector<Vec3>& points = TownMap::Instance()->Way(hub + ": boats leave");
  const Spline way{std::span(points).subspan(1), 14};
  Move(this, points[1], secondsToDrift).Ease(Ease::InOutSine);
  TurnAlong(this, way.DirectionAt(0), secondsToTurn).Ease(Ease::InOutSine).Then([this, way] {
    follower->Go(way);
    Animate(this, 0, 1, seconds, [follower = follower](float part) { follower->SetPart(part); })
        .Ease(Ease::InQuad)
        .Then([this] { Destroy(); });
  });
}
