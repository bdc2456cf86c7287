#pragma once

// Game time follows the speed of the game, real time doesn't; both stand still while the game is paused or closed.
// Wall time is the calendar's: it goes on while the game is closed.
enum class Clock { Game, Real, Wall };

// The clocks of the running game, set by its frame loop.
struct Time {
  static double Now(Clock clock);
  // How long the current frame is, in seconds.
  static float Frame(Clock clock = Clock::Game);
  static uint64_t FrameNumber();

  // Seconds since 1970, as the player's calendar says.
  static double Utc() { return Now(Clock::Wall); }

  static float Scale();
  static void SetScale(float scale);
  // The player's pause: 0 or 1. Movers and named timers multiply their time by it, nothing else does.
  static float PauseFactor();
  static void SetPauseFactor(float factor);

  // For the frame loop: begins at this calendar time, or goes on by one frame.
  static void Reset(double utc);
  static void Advance(float seconds, double utc);
};
