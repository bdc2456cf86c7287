#include "traffic/TrainFollowSpline.h"

#include "engine/Model.h"
#include "map/TownMap.h"

void TrainFollowSpline::OnCreate() {
  const auto add = [this](const char* model) {
    const Ref<Model> made = Create<Model>(model);
    made->object->SetLocalScale(TownMap::truckScale);
    return made;
  };
  engine = add("train");
  for (int i = 0; i < wagonCount; ++i) wagons.push_back(add("wagon"));
}

void TrainFollowSpline::OnFrame() {
  const float way = std::min(speed * Time::Frame() * Time::PauseFactor(), toStop);
  toStop -= way;
  engineDistance = std::fmod(engineDistance + way, splineComputer.Length());
}

Routine TrainFollowSpline::DriveTo(Vec3 place, int wagon) {
  const float round = splineComputer.Length(), stop = splineComputer.Nearest(place) + wagonDistance * float(wagon + 1);
  toStop = std::fmod(stop - engineDistance + 2 * round, round);
  co_await Until([this] { return toStop <= 0; });
}

void TrainFollowSpline::OnSeen() {
  Place(engine, engineDistance);
  for (size_t i = 0; i < wagons.size(); ++i) Place(wagons[i], engineDistance - wagonDistance * float(i + 1));
}

// The track is a ring: a place before its beginning lies near its end.
void TrainFollowSpline::Place(const Ref<Component>& what, float distance) const {
  const float at = distance < 0 ? distance + splineComputer.Length() : distance;
  what->SetPosition(splineComputer.At(at));
  if (faceDirection) what->object->LookAlong(splineComputer.DirectionAt(at));
}
