#pragma once

#include "core/Singleton.h"
#include "map/TownMap.h"

// The clouds over one quarter of the town.
class CloudBank : public WorldPainter {
 public:
  explicit CloudBank(const TownMap::Quarter& quarter);
  void Paint(FaceList& into) override;

  static constexpr float secondsToBlow = 3;
  const int chapter;
  // How long the wind has been blowing, in seconds.
  float blown = 0;

 private:
  struct Puff {
    Vec3 place;
    float radius, phase;
  };
  std::vector<Puff> puffs;
  const Vec3 middle;
};

// The quarters of later chapters sleep under clouds, which move gently and blow away when their chapter opens.
class CloudFunctionality : public Singleton<CloudFunctionality> {
 public:
  void OnCreate() override;

  // Leaves the clouds over all that the player hasn't reached. At the start of a chapter those over its quarter are
  // still there until its first tutorial is done: the opening blows them away.
  void OnOffCloudParticle();
  bool Hides(int chapter) const;
  // Takes three seconds of real time.
  void BlowAway(int chapter, std::function<void()> done = {});

  std::vector<Ref<CloudBank>> cloudParticles;
};
