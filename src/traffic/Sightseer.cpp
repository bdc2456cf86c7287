#include "traffic/Sightseer.h"

#include "engine/Engine.h"
#include "engine/Particles.h"
#include "map/WalkMap.h"
#include "traffic/Person.h"

void Sightseer::OnCreate() {
  static constexpr const char* models[] = {"person3", "person6", "person4"};
  Add<Person>(look, models[look % 3]);
  speed = 1.8f;
  movesUnseen = false;
  SetPosition(Spot());
  After(Clock::Game, Engine::Get().random.Float(0.5f, 5), [this] { StrollOn(); });
}

// Before the sight, or beside it where water lies before it.
Vec3 Sightseer::Spot() const {
  Random& random = Engine::Get().random;
  Vec3 spot;
  for (int tries = 0; tries < 40; ++tries) {
    const float away = random.Float(1, 6);
    const float side = random.Float(0, 1) < 0.5f ? -1 : 1;
    spot = TownMap::From(sight, tries < 8 ? Vec3{random.Float(-half.x, half.x), 0, half.y + away}
                                          : Vec3{side * (half.x + away), 0, random.Float(-half.y, half.y)});
    if (WalkMap::Instance()->IsOpen(spot) && !TownMap::Instance()->roads.IsOnLane(spot)) break;
  }
  return spot;
}

void Sightseer::StrollOn() {
  SetDestination(Spot());
  if (!HasWay()) After(Clock::Game, 10, [this] { StrollOn(); });
}

void Sightseer::OnTargetReached() {
  TurnAlong(this, sight.position - Position(), 0.5f);
  Random& random = Engine::Get().random;
  After(Clock::Game, random.Float(1, 3), [this] { Puff("flash", Position() + Vec3{0, 2.8f, 0}); });
  After(Clock::Game, random.Float(4, 11), [this] { StrollOn(); });
}
