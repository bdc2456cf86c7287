#pragma once

#include "engine/Enum.h"
#include "engine/Model.h"
#include "engine/Random.h"
#include "engine/Record.h"

// A soft round spot; a flat piece that tumbles, such as a leaf, a coin or confetti; a star with four points that
// glints; a ring that lies on the ground.
ENUM(SpeckShape, Spot, Flat, Star, Ring)

// How smoke, dust or coins fly, as designers write it in content/particles/NAME.json.
struct ParticleKind {
  // So many specks come at once at the start, then so many a second, for so long; 0 seconds go on until stopped.
  int burst = 0;
  float rate = 0, seconds = 0;
  // Each lives between these two times, and grows or shrinks from the first size to the second.
  std::array<float, 2> life{1, 1}, size{1, 1};
  // The specks start within this room, fly up at a speed between these two, and aside at up to the last one.
  std::array<float, 3> room{};
  std::array<float, 2> up{0, 0};
  float aside = 0;
  // Added to the speed each second: what falls has y below 0; wind blows smoke away.
  std::array<float, 3> pull{};
  // How much of the speed air takes away.
  float drag = 0;
  std::vector<std::string> colors{"white"};
  float alpha = 1;
  SpeckShape shape = SpeckShape::Spot;
  FIELDS(burst, rate, seconds, life, size, room, up, aside, pull, drag, colors, alpha, shape)
  void Check() const;
};

// A source of flying specks at its object's place. Only pictures see them: where each one is follows from when it
// began, so a town that nobody looks at spends nothing on its smoke.
class Particles : public WorldPainter {
 public:
  explicit Particles(const std::string& name);
  void OnEnable() override;
  void Paint(FaceList& into) override;

  void Play();
  // Nothing new comes; what flies goes on.
  void Stop();
  bool IsPlaying() const;
  // Something may still fly.
  bool IsAlive() const;
  // Takes the whole object away once nothing flies any more.
  Particles& DestroyWhenDone();

  // How many specks come: 1 is as many as the file says.
  float strength = 1;
  // Spreads the specks over a place so many times as wide, and makes as many more: a large building has more of them
  // and not only larger ones.
  float reach = 1;

 private:
  struct Speck {
    double born;
    float life;
    Vec3 from, speed;
    Color color;
    float turn;
  };
  void Add(double born);
  void AddFaces(const Speck& speck, Vec3 place, float size, Color color, FaceList& into) const;

  const ParticleKind& kind;
  std::vector<Speck> specks;
  Random random{1};
  double began = 0, stopped = -1e9, painted = 0;
  float waiting = 0;
  bool hasBurst = false;
};

// One source at each part of that name, such as smoke over all chimneys of a house. They are children of the model.
std::vector<Ref<Particles>> AddParticles(const Ref<Model>& model, std::string_view part, const std::string& kind);

// A puff, a splash or a shower of coins at a place of the world, gone by itself.
void Puff(const std::string& name, Vec3 position, float scale = 1, float reach = 1);
