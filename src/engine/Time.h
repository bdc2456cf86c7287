#pragma once

// Game time follows the speed of the game, real time doesn't; both stand still while the game is paused or closed.
// Wall time is the calendar's: it goes on while the game is closed.
enum class Clock { Game, Real, Wall };

// The clocks of the running game, set by its frame loop.
struct Time {
  static double Now(Clock clock) { return now[size_t(clock)]; }
  // How long the current frame is, in seconds.
  static float Frame(Clock clock = Clock::Game) { return frame[size_t(clock)]; }
  static uint64_t FrameNumber() { return number; }

  // Seconds since 1970, as the player's calendar says.
  static double Utc() { return Now(Clock::Wall); }

  static float Scale() { return scale; }
  static void SetScale(float factor) { scale = factor; }
  // The player's pause: 0 or 1. Movers and named timers multiply their time by it, nothing else does.
  static float PauseFactor() { return pauseFactor; }
  static void SetPauseFactor(float factor) { pauseFactor = factor; }

  // For the frame loop: begins at this calendar time, or goes on by one frame.
  static void Reset(double utc);
  static void Advance(float seconds, double utc);

 private:
  static inline std::array<double, 3> now{};
  static inline std::array<float, 3> frame{};
  static inline uint64_t number = 0;
  static inline float scale = 1, pauseFactor = 1;
};
