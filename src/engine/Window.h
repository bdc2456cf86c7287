#pragma once

#include "engine/Engine.h"

// Shows the game in a window and brings it what the player does there. The mouse is a finger.
class Window {
 public:
  // Throws when no window can be opened.
  explicit Window(Engine& engine);
  ~Window();
  Window(const Window&) = delete;
  // Whether there is a screen that answers.
  static bool HasDisplay();

  // One turn of the loop, as long as a frame on the display. While the window is minimised the game stands still.
  void Turn();

 private:
  struct Parts;

  void TakeEvents();
  void Show();
  // The window's own points are larger than pixels on fine displays.
  Vec2 ToPixels(float x, float y) const;
  int FingerFor(int64_t id);
  void FollowSize();

  Engine& engine;
  std::unique_ptr<Parts> parts;
  // The finger or mouse behind each number by which the game knows it; a free number can be given again.
  std::vector<int64_t> fingers;
  bool hasFocus = true;
  // By the computer's clock, in seconds.
  double lastFrame = 0;
  double nextDrawing = 0;
  double lastStir = 0;
};
