#include "traffic/Flight.h"

#include "engine/Particles.h"
#include "engine/Screen.h"

void Flight::OnCreate() {
  body = Add<Model>(model);
  whole = ModelPart(body, 0);
  const SolidModel& solid = SolidModel::Find(model);
  for (int i = 1; solid.FindPart("rotor" + std::to_string(i)) > 0; ++i)
    rotors.push_back(body->Part("rotor" + std::to_string(i)));
  if (solid.FindPart("tail_rotor") > 0) tailRotor = body->Part("tail_rotor");
  cable = body->Part("cable");
  claw = body->Part("claw");
  load = body->Part("load");
  load.SetShown(false);
  if (solid.FindPart("net") > 0) net = body->Part("net"), hold = body->Part("hold");
  PlaceClaw(0);
  lastPosition = Position();
  phase = float(object->Index());
}

float Flight::Size() const { return shrinks ? std::clamp(Position().y / altitude, 0.7f, 1.0f) : 1; }

void Flight::OnFrame() {
  const float time = Time::Frame() * Time::PauseFactor();
  if (time <= 0 || (!isFlying && power <= 0)) return;
  power = MoveTowards(power, isFlying ? 1 : 0, time / 1.5f);
  angle = std::fmod(angle + 1100 * power * time, 360.0f);
  const Vec3 moved = (Position() - lastPosition) / time;
  lastPosition = Position();
  velocity += (moved - velocity) * std::min(1.0f, 3 * time);
}

void Flight::OnSeen() {
  for (size_t i = 0; i < rotors.size(); ++i) rotors[i].SetTurn({0, i % 2 == 0 ? angle : -angle, 0});
  tailRotor.SetTurn({angle, 0, 0});
  // How fast it flies ahead and to the right, as seen from the pilot's seat.
  const Vec3 ahead = object->World().Forward();
  const float forward = Dot(velocity, ahead), right = Dot(velocity, RightOf(ahead));
  const auto lean = [](float speed) { return std::clamp(speed * 1.1f, -18.0f, 18.0f); };
  const float now = float(std::fmod(Time::Now(Clock::Game), 1000)) + phase;
  const float sway = power * Clamp01(Position().y / 6);
  const Vec3 tilt{lean(forward) + 1.5f * sway * std::sin(now * 1.3f), 0,
                  -lean(right) + 2 * sway * std::sin(now * 0.9f)};
  whole.SetTurn(tilt);
  whole.SetOffset(Vec3{0.12f * std::sin(now * 0.8f), 0.16f * std::sin(now * 1.7f), 0.1f * std::cos(now * 1.1f)} * sway);
  whole.SetScale(Vec3{1, 1, 1} * Size());
  // The load stays behind and swings.
  const Vec3 swing = tilt * -1 + Vec3{lean(forward) * 0.8f + 3 * sway * std::sin(now * 2.1f), 0,
                                      -lean(right) * 0.8f + 3 * sway * std::cos(now * 1.9f)};
  for (ModelPart* part : {&cable, &claw, &load}) part->SetTurn(swing);
}

void Flight::PlaceClaw(float metres) {
  clawDepth = metres;
  // The cable's length in the model's own measure. While it is rolled up, cable and claw can't be seen.
  const float length = metres / (object->LocalScale().x * Size());
  for (ModelPart* part : {&cable, &claw}) part->SetShown(metres > 0.05f);
  cable.SetScale({1, std::max(0.01f, length), 1});
  claw.SetOffset({0, -length, 0});
  load.SetOffset({0, -length, 0});
}

Tween Flight::LowerClaw(float metres, float seconds) {
  return Animate(this, clawDepth, metres, seconds, [this](float depth) { PlaceClaw(depth); }).Ease(Ease::InOutSine);
}

void Flight::ShowLoad(float part, float seconds, bool isInNet) {
  load.SetShown(true);
  net.SetShown(isInNet);
  hold.SetShown(!isInNet);
  Animate(this, loaded, part, seconds, [this](float size) {
    loaded = size;
    load.SetScale(Vec3{1, 1, 1} * std::max(0.05f, size));
  }).Ease(Ease::Linear);
}

void Flight::DropLoad() {
  const Vec3 from = load.Position();
  loaded = 0;
  load.SetShown(false);
  if (!Screen::IsWatched() || !Screen::Shows(from)) return;
  for (int i = 0; i < 5; ++i) {
    static constexpr const char* trash[] = {"bag", "crate", "tyre"};
    const Ref<Model> piece = object->Parent()->Create<Model>(trash[i % 3]);
    piece->object->SetLocalScale(2);
    const Vec3 start = from + Vec3{float(i * 3 % 5) - 2, float(i % 2), float(i * 2 % 5) - 2} * 0.5f;
    piece->SetPosition(start);
    const Vec3 end{start.x + (start.x - from.x) * 1.5f, 0, start.z + (start.z - from.z) * 1.5f};
    Animate(piece, 0, 1, 0.7f + 0.06f * float(i),
            [piece, start, end, i](float part) {
              piece->SetPosition(Lerp(start, end, part));
              piece->object->SetLocalTurn({float(90 + 70 * i) * part, float(140 * i) * part, 0});
            })
        .Ease(Ease::InQuad)
        .Then([piece] {
          Puff("dust", piece->Position(), 0.8f);
          piece->Destroy();
        });
  }
}
