#include "town/CloudFunctionality.h"

#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "engine/Random.h"
#include "tutorials/FTUE_Handler.h"

CloudBank::CloudBank(const TownMap::Quarter& quarter) : chapter(quarter.chapter), middle(quarter.Middle()) {
  constexpr float gap = 11;
  Random random{uint64_t(chapter)};
  // Clouds may hang over into a quarter that opens later, as that one still sleeps, too.
  const auto sleeps = [this](Vec3 point) {
    const std::vector<TownMap::Quarter>& all = TownMap::Instance()->quarters;
    return std::any_of(all.begin(), all.end(),
                       [&](const auto& one) { return one.chapter >= chapter && one.Contains(point); });
  };
  // The camera looks down at an angle, so a round cloud hides more of the ground in its depth than to its sides.
  const float depth = 1 / std::sin(Radians(View::pitch));
  const auto isInside = [&](Vec3 place, float radius) {
    for (int side = 0; side < 8; ++side) {
      const float angle = float(side) * float(M_PI) / 4;
      if (!sleeps(place + Vec3{std::cos(angle), 0, std::sin(angle) * depth} * radius)) return false;
    }
    return true;
  };
  Box room{middle, middle};
  for (const Vec3 corner : quarter.outline) room = room.Including(corner);
  for (float z = room.min.z; z < room.max.z; z += gap) {
    for (float x = room.min.x; x < room.max.x; x += gap) {
      const Vec3 place{x + random.Float(0, gap), 0, z + random.Float(0, gap)};
      if (!quarter.Contains(place)) continue;
      // Clouds get smaller towards the quarter's edge, so that none reaches across it.
      float radius = random.Float(9, 16);
      while (radius > 6 && !isInside(place, radius)) radius *= 0.8f;
      if (radius > 6) puffs.push_back({place, radius, random.Float(0, 6)});
    }
  }
}

// Each puff is a few round spots that face the viewer: grey-blue below, white above. A nearer one covers the farther
// ones, so that together they look like a sea of clouds.
void CloudBank::Paint(FaceList& into) {
  static const Color shade = *Color::Parse("#C3D8E8"), light = *Color::Parse("#DFECF5"), top = *Color::Parse("#F8FBFD");
  const float now = float(std::fmod(Time::Now(Clock::Real), 1000 * M_PI));
  const Vec3 up = View::Eye().y, near = -View::Eye().z;
  // The clouds fly away faster and faster, and shrink at the end.
  const float distance = blown * (7 + 15.5f * blown), size = Clamp01((secondsToBlow - blown) * 1.2f);
  for (const Puff& puff : puffs) {
    const float sway = std::sin(now * 0.4f + puff.phase), breath = std::sin(now * 0.6f + puff.phase * 3);
    const float radius = puff.radius * (1 + 0.06f * breath) * size;
    // Lifted towards the eye, so that it hides the ground on which it lies.
    const Vec3 place = puff.place + (puff.place - middle).Normalized() * distance + Vec3{1.2f * sway, 0, 0} +
                       near * (puff.radius * 1.5f + 6);
    into.AddDisc(place, radius, shade, Face::Kind::Solid);
    into.AddDisc(place + near * 0.3f + up * (radius * 0.1f), radius * 0.92f, light, Face::Kind::Solid);
    into.AddDisc(place + near * 0.6f + up * (radius * 0.22f), radius * 0.78f, top, Face::Kind::Solid);
  }
}

void CloudFunctionality::OnCreate() {
  for (const TownMap::Quarter& quarter : TownMap::Instance()->quarters) {
    if (quarter.chapter > 1) cloudParticles.push_back(Create<CloudBank>(quarter));
  }
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { OnOffCloudParticle(); });
}

void CloudFunctionality::OnOffCloudParticle() {
  const int chapter = GameChapter::CurrentPrestigeLevel() + 1;
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  const bool isOpen = chapter == 4 || (chapter == 3 && tutorials->allFTUE_Data.isPrestige_3_FTUEDone) ||
                      (chapter == 2 && tutorials->isPrestige_2_FTUEDone());
  for (const Ref<CloudBank>& bank : cloudParticles) {
    if (bank && bank->chapter < chapter + (isOpen ? 1 : 0)) bank->object->Destroy();
  }
}

bool CloudFunctionality::Hides(int chapter) const {
  return std::ranges::any_of(cloudParticles,
                             [chapter](const Ref<CloudBank>& bank) { return bank && bank->chapter == chapter; });
}

void CloudFunctionality::BlowAway(int chapter, std::function<void()> done) {
  Animate(Ref<Component>(this), 0, CloudBank::secondsToBlow, CloudBank::secondsToBlow,
          [this, chapter](float seconds) {
            for (const Ref<CloudBank>& bank : cloudParticles) {
              if (bank && bank->chapter == chapter) bank->blown = seconds;
            }
          })
      .Ease(Ease::Linear)
      .On(Clock::Real)
      .Then([this, chapter, done = std::move(done)] {
        for (const Ref<CloudBank>& bank : cloudParticles) {
          if (bank && bank->chapter == chapter) bank->object->Destroy();
        }
        if (done) done();
      });
}
