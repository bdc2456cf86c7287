#include "engine/Time.h"

namespace {
struct {
  std::array<double, 3> now{};
  std::array<float, 3> frame{};
  uint64_t number = 0;
  float scale = 1;
  float pauseFactor = 1;
} clocks;
}  // namespace

double Time::Now(Clock clock) { return clocks.now[int(clock)]; }
float Time::Frame(Clock clock) { return clocks.frame[int(clock)]; }
uint64_t Time::FrameNumber() { return clocks.number; }
float Time::Scale() { return clocks.scale; }
void Time::SetScale(float scale) { clocks.scale = scale; }
float Time::PauseFactor() { return clocks.pauseFactor; }
void Time::SetPauseFactor(float factor) { clocks.pauseFactor = factor; }

void Time::Reset(double utc) {
  clocks = {};
  clocks.scale = clocks.pauseFactor = 1;
  clocks.now[int(Clock::Wall)] = utc;
}

void Time::Advance(float seconds, double utc) {
  ++clocks.number;
  clocks.frame = {seconds * clocks.scale, seconds, float(utc - clocks.now[int(Clock::Wall)])};
  clocks.now[int(Clock::Game)] += clocks.frame[int(Clock::Game)];
  clocks.now[int(Clock::Real)] += seconds;
  clocks.now[int(Clock::Wall)] = utc;
}
