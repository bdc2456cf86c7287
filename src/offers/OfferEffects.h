#pragma once

#include "engine/Canvas.h"
#include "engine/Engine.h"
#include "engine/Widget.h"

namespace Offers {

// What dresses the windows and badges of offers: small things that move, blink and change by themselves. Speeds are per
// second.

// A pattern of dots that drifts by.
struct AnimatedBackground : Widget {
  AnimatedBackground(Color color, Vec2 speed) : color(color), speed(speed) {}
  bool Cuts() const override { return true; }
  void Draw(Canvas& canvas) override {
    const float zoom = Zoom(), step = 64 * zoom, time = float(std::fmod(Time::Now(Clock::Real), 3600));
    const auto drift = [&](float part) { return (part - std::floor(part)) * step; };
    const float left = Area().x - step + drift(time * speed.x), top = Area().y - step + drift(time * speed.y);
    const Rect before = std::exchange(canvas.clip, Area());
    for (float y = top; y < Area().y + Area().height + step; y += step) {
      for (float x = left; x < Area().x + Area().width + step; x += step) canvas.FillCircle({x, y}, 11 * zoom, color);
    }
    canvas.clip = before;
  }
  const Color color;
  const Vec2 speed;
};

// Grows from nothing to its own size and back, each one at its own time.
struct BlinkingEffect : Component {
  explicit BlinkingEffect(float speed) : speed(speed), offset(Engine::Get().random.Float(0, 2 * float(M_PI))) {}
  void OnCreate() override { maxScale = object->LocalScale().x; }
  void OnFrame() override {
    const double phase = Time::Now(Clock::Real) * speed + offset;
    object->SetLocalScale(maxScale * float(std::sin(phase) + 1) / 2);
  }

 private:
  const float speed, offset;
  float maxScale = 1;
};

}  // namespace Offers
