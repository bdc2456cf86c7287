#include "widgets/NewParticleHandlerFactory.h"

#include "engine/Log.h"
#include "widgets/ObjectParticleEffectHandler.h"

static constexpr float delayTime = 10;

void NewParticleHandlerFactory::ParticleHandle(bool isPlay, const char* kind) {
  if (!isPlay) {
    if (!particleSystemObj || !particleSystemObj->IsPlaying()) return;
    particleSystemObj->Stop();
    destruction =
        particleSystemObj->After(Clock::Game, delayTime, [particles = particleSystemObj] { particles->Destroy(); });
  } else if (particleSystemObj) {
    destruction.Stop();
    if (!particleSystemObj->IsPlaying()) particleSystemObj->Play();
  } else if (!kind) {
    LogError("Stage Type is None");
  } else {
    const auto [place, scale, roof] = ObjectParticleEffectHandler::AnchorOf(this);
    particleSystemObj = object->Parent()->Create<Particles>(kind);
    particleSystemObj->SetPosition(place + Vec3{0, 9, 0});
    particleSystemObj->reach = std::sqrt(scale);
    particleSystemObj->object->SetLocalScale(std::sqrt(scale));
  }
}
