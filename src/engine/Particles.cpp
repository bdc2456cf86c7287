#include "engine/Particles.h"

#include "engine/Content.h"
#include "engine/Engine.h"

void ParticleKind::Check() const {
  if (burst < 0 || rate < 0 || life[0] <= 0 || life[1] < life[0]) throw WrongValue("its numbers don't fit together");
  if (float(burst) + rate * life[1] > 2000) throw WrongValue("no more than 2000 may fly at once");
  if (colors.empty()) throw WrongValue("it has no colour");
  for (const std::string& color : colors) SolidModel::PaletteColor(color);
}

static const ParticleKind& FindKind(const std::string& name) {
  static std::map<std::string, ParticleKind> kinds;
  const auto [found, isNew] = kinds.try_emplace(name);
  if (isNew) Content::Load(found->second, "particles/" + name);
  return found->second;
}

Particles::Particles(const std::string& name) : kind(FindKind(name)) { random.state = Id().index * 7919ull; }

void Particles::OnEnable() {
  WorldPainter::OnEnable();
  Play();
}

void Particles::Play() {
  began = painted = Time::Now(Clock::Game);
  stopped = kind.seconds > 0 || kind.rate <= 0 ? began + kind.seconds : 1e18;
  hasBurst = kind.burst > 0;
  waiting = 0;
}

void Particles::Stop() { stopped = std::min(stopped, Time::Now(Clock::Game)); }
bool Particles::IsPlaying() const { return Time::Now(Clock::Game) < stopped; }
bool Particles::IsAlive() const { return Time::Now(Clock::Game) < stopped + kind.life[1]; }

Particles& Particles::DestroyWhenDone() {
  Every(Clock::Game, 0.5f, 0.5f, [this] {
    if (!IsAlive()) Destroy();
  });
  return *this;
}

void Particles::Add(double born) {
  const Pose& pose = object->World();
  const float angle = random.Float(0, 2 * float(M_PI)), aside = kind.aside * std::sqrt(random.Float(0, 1));
  const auto within = [this](float width) { return random.Float(-width / 2, width / 2) * reach; };
  const Vec3 place{within(kind.room[0]), within(kind.room[1]), within(kind.room[2])};
  const Vec3 speed{std::cos(angle) * aside, random.Float(kind.up[0], kind.up[1]), std::sin(angle) * aside};
  specks.push_back({born, random.Float(kind.life[0], kind.life[1]), pose.Point(place), speed * pose.y.Length(),
                    SolidModel::PaletteColor(random.Pick(kind.colors)), random.Float(0, 6)});
}

void Particles::AddFaces(const Speck& speck, Vec3 place, float size, Color color, FaceList& into) const {
  const float age = float(Time::Now(Clock::Game) - speck.born), turn = speck.turn + age * 5;
  if (kind.shape == SpeckShape::Flat) {
    const Vec3 across = Vec3{std::cos(turn), std::sin(turn * 0.7f) * 0.5f, std::sin(turn)} * size;
    const Vec3 along = Vec3{0, std::cos(turn * 1.3f), 0.6f} * size;
    into.Add(std::array{place - across - along, place + across - along, place + across + along, place - across + along},
             color, Face::Kind::Clear);
  } else if (kind.shape == SpeckShape::Star) {
    // Two thin diamonds that cross, seen from the front.
    const Pose& eye = View::Eye();
    const float angle = turn * 0.3f;
    const Vec3 across = (eye.x * std::cos(angle) + eye.y * std::sin(angle)) * size;
    const Vec3 along = (eye.y * std::cos(angle) - eye.x * std::sin(angle)) * size;
    for (const auto& [longer, shorter] : {std::pair(across, along * 0.3f), std::pair(along, across * 0.3f)}) {
      into.Add(std::array{place - longer, place - shorter, place + longer, place + shorter}, color, Face::Kind::Clear);
    }
  } else {
    constexpr int sides = 24;
    const float inner = size * (0.72f + 0.26f * age / speck.life);
    const auto at = [&](int side, float radius) {
      const float angle = 2 * float(M_PI) * float(side) / sides;
      return place + Vec3{std::cos(angle) * radius, 0.1f, std::sin(angle) * radius};
    };
    for (int i = 0; i < sides; ++i) {
      into.Add(std::array{at(i, inner), at(i + 1, inner), at(i + 1, size), at(i, size)}, color, Face::Kind::Clear);
    }
  }
}

void Particles::Paint(FaceList& into) {
  const double now = Time::Now(Clock::Game);
  if (std::exchange(hasBurst, false)) {
    for (int i = 0; i < int(float(kind.burst) * reach); ++i) Add(began);
  }
  // After a long time unseen only those are made that would still fly.
  const double from = std::max(painted, now - kind.life[1]), until = std::min(now, stopped);
  painted = now;
  if (until > from && kind.rate > 0) {
    const float rate = kind.rate * strength * reach;
    for (waiting += float(until - from) * rate; waiting >= 1; --waiting) Add(until - (waiting - 1) / rate);
  }
  std::erase_if(specks, [now](const Speck& speck) { return now - speck.born >= speck.life; });

  const float scale = object->World().y.Length();
  const Vec3 pull{kind.pull[0], kind.pull[1], kind.pull[2]};
  for (const Speck& speck : specks) {
    const float age = float(now - speck.born), part = age / speck.life;
    // Air brakes the speck: so many seconds at its first speed would bring it as far.
    const float flight = kind.drag > 0 ? (1 - std::exp(-kind.drag * age)) / kind.drag : age;
    const Vec3 place = speck.from + speck.speed * flight + pull * (age * age / 2 * scale);
    const float size = Lerp(kind.size[0], kind.size[1], part) * scale;
    const Color color = speck.color.WithAlpha(kind.alpha * std::min({1.0f, part * 8, (1 - part) * 2.5f}));
    if (kind.shape == SpeckShape::Spot) {
      into.AddDisc(place, size, color);
    } else {
      AddFaces(speck, place, size, color, into);
    }
  }
}

std::vector<Ref<Particles>> AddParticles(const Ref<Model>& model, std::string_view part, const std::string& kind) {
  std::vector<Ref<Particles>> added;
  for (const Vec3 place : model->Places(part)) {
    added.push_back(model->Create<Particles>(kind));
    added.back()->object->SetLocalPosition(place);
  }
  return added;
}

void Puff(const std::string& name, Vec3 position, float scale, float reach) {
  const Ref<Particles> particles = Engine::Get().Scene().Create<Particles>(name);
  particles->SetPosition(position);
  particles->object->SetLocalScale(scale);
  particles->reach = reach;
  particles->DestroyWhenDone();
}
