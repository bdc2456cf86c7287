#pragma once

#include "engine/Particles.h"
#include "ui/UI_Assets_Resources.h"

// What flies around a building while it gets better. The particles are made when they are first wanted, and taken away
// after they have rested for a while.
class NewParticleHandlerFactory : public Component {
 public:
  // By the name in content/particles.
  void ParticleHandle(bool isPlay, const char* kind);
  void ParticleHandle(bool isPlay, StageType stage) {
    ParticleHandle(isPlay, UI_Assets_Resources::GetFactoryParticle(stage));
  }
  void ParticleHandle(bool isPlay, P4_NewTownBuildingEnum building) {
    ParticleHandle(isPlay, UI_Assets_Resources::GetNewTownBuildingParticle(building));
  }
  bool IsParticleAvailable() const { return bool(particleSystemObj); }

 private:
  Ref<Particles> particleSystemObj;
  Tween destruction;
};

using NewParticleHandlerNewTownBuilding = NewParticleHandlerFactory;
