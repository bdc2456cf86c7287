#pragma once

#include "engine/Math.h"

// A finger on the screen; the mouse is finger 0. Positions are in pixels of the window, from its upper left corner.
struct Touch {
  enum class Phase : uint8_t { Began, Moved, Held, Ended, Cancelled };
  int finger = 0;
  Phase phase = Phase::Began;
  Vec2 start, position;
  // How far it moved since the last frame.
  Vec2 delta;
  double beganAt = 0;
  // A widget took it: neither the camera nor things of the world may answer to it.
  bool isTaken = false;
  // It came quickly after another one on the same spot, as the second half of a double tap.
  bool isSecond = false;

  bool IsOver() const { return phase == Phase::Ended || phase == Phase::Cancelled; }
};

// What the player does, the same whether it comes from a window or a script. A touch that begins and ends within one
// frame is seen in two.
struct Input {
  static void TouchDown(int finger, Vec2 position);
  static void TouchMove(int finger, Vec2 position);
  static void TouchUp(int finger, Vec2 position);
  static void CancelTouches();
  static void TurnWheel(float steps, Vec2 position);
  // Text typed into the field that has the cursor; keys come by their names: "Backspace", "Return", "Escape", "Left".
  static void TypeText(std::string text);
  static void PressKey(std::string key);

  // The touches of this frame, those that ended in it included.
  static std::vector<Touch>& Touches();
  static Touch* FindTouch(int finger);
  static float Wheel();
  // Where the mouse was last seen.
  static Vec2 Pointer();
  static const std::string& Text();
  static const std::vector<std::string>& Keys();
  // Whether the key was pressed. After that nobody else hears of it.
  static bool TakeKey(std::string_view key);

  // For the frame loop: makes what came since the last frame this frame's input.
  static void Step();
  static void Clear();
};
