#pragma once

#include "engine/LogTail.h"
#include "engine/Widget.h"

// Floats over the running game: frames a second, memory and, after a tap on them, all developers' actions and the log.
// It can be dragged aside and goes along from scene to scene.
class DebugPanelGUI : public Surface {
 public:
  DebugPanelGUI();
  void OnCreate() override;
  void OnFrame() override;
  void OnTouch(const Touch& touch) override;

  static void Show(bool isOn);
  // Makes the panel larger or smaller, but never too small to be tapped. Its size is stored.
  static void Zoom(float change);

 private:
  static float Scale();
  void SetOpen(bool open);
  // Makes room for another page.
  void Clear(const std::string& page);
  void ShowGroup(const std::string& name);
  void ShowLog();
  void Refresh();

  bool isOpen = false;
  // Where the developer has dragged the panel.
  Vec2 place{0, 0};
  Ref<Text> figures;
  Ref<Widget> pages;
  Ref<Grid> grid;
  Ref<Column> content;
  // The texts beside the actions on the open page, each with the function that tells what it shows.
  std::vector<std::pair<Ref<Text>, std::function<std::string()>>> states;
  int frames = 0;
  std::chrono::steady_clock::time_point countedFrom;
  // Collects new lines while the log is open.
  std::optional<LogCapture> capture;
  std::deque<std::string> lines;
  Ref<Text> log;
};
