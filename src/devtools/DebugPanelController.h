#pragma once

#include "engine/Widget.h"

// Buttons and panels that a developer's trial lays over the game, each by its key. They stay from scene to scene.
struct DebugPanelController {
  struct DebugObjectData {
    std::string key;
    Ref<Widget> buttonOrPanel;
  };
  // Null for a key that nobody has.
  static const DebugObjectData* GetButton(const std::string& key);
  static const DebugObjectData* GetPanel(const std::string& key);
  // If the key is taken, the button or panel that has it stays.
  static const DebugObjectData& AddButton(const std::string& key);
  static const DebugObjectData& AddPanel(const std::string& key);
  static void RemoveButton(const std::string& key);
  static void RemovePanel(const std::string& key);
};
