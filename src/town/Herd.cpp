#include "town/Herd.h"

#include "map/TownMap.h"

void Herd::OnCreate() {
  for (int number = 0; number < count; ++number) Start(Graze(number));
}

Routine Herd::Graze(int number) {
  constexpr float stray = 4, pace = 1.6f, grazing = 50;
  // The animals share the pasture evenly.
  const float aside = std::fmod(0.3f + 0.618f * float(number), 1.0f) * 2 - 1,
              ahead = (float(number) + 0.5f) / float(count) * 2 - 1;
  const Vec3 home = area.center + area.right * (aside * (area.half.x - stray)) +
                    area.forward * (ahead * std::max(0.0f, area.half.y - stray));
  const Ref<Model> animal = Create<Model>(model);
  animal->object->SetLocalScale(TownMap::personScale);
  animal->object->SetLocalTurn({0, random.Float(0, 360), 0});
  animal->SetPosition(home);
  const auto turnHead = [head = animal->Part("head"), animal](float from, float to) {
    Animate(animal, from, to, 0.6f, [head](float degrees) mutable { head.SetTurn({degrees, 0, 0}); });
  };
  for (;;) {
    turnHead(0, grazing);
    co_await GameSeconds(random.Float(6, 18));
    turnHead(grazing, 0);
    const Vec3 next = home + Vec3{random.Float(-stray, stray), 0, random.Float(-stray, stray)},
               way = next - animal->Position();
    TurnAlong(animal, way, 0.8f);
    co_await GameSeconds(0.8f);
    const Tween walk = Move(animal, next, way.Length() / pace).Ease(Ease::InOutSine);
    co_await walk;
  }
}
