#pragma once

#include "engine/Engine.h"
#include "engine/Widget.h"

// Plays the game as a person would: what it taps goes through the same input as a finger, so a covered or disabled
// button doesn't answer. Names are those of visible widgets or things of the world, or the text they show. What fails
// throws and names the reason.
class Script {
 public:
  explicit Script(Engine& engine);

  void Wait(float seconds);
  void Tap(const std::string& name);
  void TapAt(Vec2 pixel) { Press(pixel, 0.08f); }
  void Hold(const std::string& name, float seconds);
  // In pixels of the screen.
  void Drag(Vec2 from, Vec2 to);
  // The text that the widget of this name shows.
  std::string Read(const std::string& name);
  bool Sees(const std::string& name);
  void Shot(const std::filesystem::path& file);

  // One line, such as "tap Depot". Empty ones and those that begin with # do nothing.
  void Do(std::string_view line);
  // All lines of a file, until the game ends.
  void Run(const std::filesystem::path& file);

  // More lines that a script may have, and what each of them does.
  std::map<std::string, std::function<void()>, std::less<>> lines;
  // How a frame passes: 1/60 s of the game, unless something else sets the pace.
  std::function<void()> frame;

 private:
  void Press(Vec2 at, float seconds);
  Vec2 FindPlace(const std::string& name);

  Engine& engine;
};
