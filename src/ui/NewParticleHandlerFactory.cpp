#include "ui/NewParticleHandlerFactory.h"

void NewParticleHandlerFactory::ParticleHandle(bool isPlay) {
  if (!particleSystemObj) {
    if (!isPlay) return;
    particleSystemObj = Create<Particles>("upgrade");
    // About the roof.
    particleSystemObj->object->SetLocalPosition({0, 11, 0});
  } else if (isPlay && !particleSystemObj->IsPlaying()) {
    particleSystemObj->Play();
  } else if (!isPlay) {
    particleSystemObj->Stop();
  }
}
