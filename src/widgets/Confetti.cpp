#include "widgets/Confetti.h"

#include "engine/Canvas.h"
#include "engine/Engine.h"
#include "engine/Screen.h"
#include "ui/SoundController.h"

static constexpr float seconds = 5, gravity = 900, drag = 1.6f;

void Confetti::OnCreate() {
  static constexpr const char* colors[] = {"yellow", "orange", "red", "purple", "blue", "green"};
  began = Time::Now(Clock::Real);
  SoundController::PlaySound(SoundController::confettie);
  // Random numbers of its own, so that confetti doesn't change what happens in the game.
  Random random(uint64_t(began * 1000));
  for (int i = 0; i < (stays ? 200 : 90); ++i) {
    const float angle = random.Float(-2.7f, -0.44f), speed = random.Float(700, 2600);
    pieces.push_back({Vec2{std::cos(angle), std::sin(angle)} * speed,
                      {random.Float(14, 26), random.Float(20, 34)},
                      random.Float(5, 12),
                      random.Float(0, 6.3f),
                      Theme::Get(colors[i % std::size(colors)])});
  }
  if (!stays) After(Clock::Real, seconds, [this] { Destroy(); });
}

// Air slows the snippets until they sink at an even pace, turning as they go.
void Confetti::Draw(Canvas& canvas) {
  const float time = float(Time::Now(Clock::Real) - began), slowed = (1 - std::exp(-drag * time)) / drag;
  const float fall = gravity / drag * (time - slowed), unit = Zoom(), fade = stays ? 1 : Clamp01(seconds - time);
  for (const Piece& piece : pieces) {
    // Pieces that have come down lie there, some on top of others.
    const float ground = float(Screen::Height()) - (8 + 46 * std::abs(std::sin(piece.phase * 7))) * unit;
    const bool lies = stays && Area().Center().y + (piece.speed.y * slowed + fall) * unit > ground;
    const float turn = lies ? 0.6f : std::sin(time * piece.flutter + piece.phase);
    const Vec2 size = Vec2{piece.size.x, piece.size.y * std::max(0.15f, std::abs(turn))} * unit;
    Vec2 at = Area().Center() + (piece.speed * slowed + Vec2{turn * 24, fall}) * unit;
    if (lies) at.y = ground;
    Color color = piece.color;
    color.a = uint8_t(float(color.a) * fade);
    canvas.FillRound({at.x - size.x / 2, at.y - size.y / 2, size.x, size.y}, 4 * unit, color);
  }
}
