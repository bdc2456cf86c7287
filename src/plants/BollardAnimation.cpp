#include "plants/BollardAnimation.h"

#include "map/TownMap.h"

void BollardAnimation::OnCreate() {
  Create<Model>("threshold")->object->SetLocalScale(TownMap::houseScale);
  constexpr int count = 4;
  for (int i = 0; i < count; ++i) {
    const Ref<Model> bollard = Create<Model>("bollard");
    bollard->object->SetLocalPosition({width * (float(i) / (count - 1) - 0.5f), 0, 0});
    bollard->object->SetLocalScale(TownMap::houseScale);
    listOfbollard.push_back(bollard);
  }
  OpenGate();
}

void BollardAnimation::MoveBollards(float height, Color light) {
  lastTimeAnimationPlay_time = float(Time::Now(Clock::Game));
  for (const Ref<Model>& bollard : listOfbollard) {
    const Vec3 place = bollard->object->LocalPosition();
    StopTweens(bollard);
    MoveLocal(bollard, {place.x, height, place.z}, time);
    bollard->Part("light").SetColor(light);
  }
}
