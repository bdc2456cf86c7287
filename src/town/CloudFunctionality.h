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

  // Removes the clouds over the quarters that the player has reached. A new chapter's own quarter keeps them for the
  // chapter's opening, which blows them away.
  void OnOffCloudParticle();
  bool Hides(int chapter) const;
  // Takes three seconds of real time.
  void BlowAway(int chapter, std::function<void()> done = {});

  std::vector<Ref<CloudBank>> cloudParticles;
};
