#pragma once

#include "engine/Particles.h"

// Sparks over a building while it gets better.
class NewParticleHandlerFactory : public Component {
 public:
  void ParticleHandle(bool isPlay);

 private:
  Ref<Particles> particleSystemObj;
};
