#include "engine/Time.h"

void Time::Reset(double utc) {
  now = {0, 0, utc};
  frame = {};
  number = 0;
  scale = pauseFactor = 1;
}

void Time::Advance(float seconds, double utc) {
  ++number;
  frame = {seconds * scale, seconds, float(utc - Now(Clock::Wall))};
  now = {Now(Clock::Game) + Frame(Clock::Game), Now(Clock::Real) + seconds, utc};
}
