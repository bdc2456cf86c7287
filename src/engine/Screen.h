#pragma once

#include "engine/Picture.h"
#include "engine/Time.h"

// What the player looks at: first the world, then the flat things over it. It exists with a window and without one.
class Screen {
 public:
  static int Width();
  static int Height();
  static void Resize(int width, int height);
  // Pixels to one unit of the flat things: the narrowest screen still shows 1080 x 1920 of them.
  static float Unit();
  // Wide enough for bars and panels to stand at the edges rather than before the town.
  static bool IsWide() { return float(Width()) > 2 * 1080 * Unit(); }
  // Whether anyone can see what happens there in the world now: effects that nobody sees aren't made.
  static bool Shows(Vec3 place);
  // Whether the screen is drawn, or was so a moment ago.
  static bool IsWatched() { return Time::FrameNumber() < lastDrawn + 60; }
  // What of the screen no notch or bar covers, in pixels.
  static Rect SafeArea();
  static void SetSafeInsets(float left, float top, float right, float bottom);

  // Off while something hides all of the town: what nobody sees isn't drawn.
  static bool showsTown;

  // Draws what changed and returns all of it.
  static const Picture& Draw();
  // The parts of the picture that became different since the last call, for who has the rest already.
  static std::vector<Rect> TakeChanges();
  static bool Save(const std::filesystem::path& path);

 private:
  static inline uint64_t lastDrawn = 0;
};
