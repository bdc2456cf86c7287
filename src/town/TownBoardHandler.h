#pragma once

#include "engine/Widget.h"

// The board that greets people with the town's name.
class TownBoardHandler : public Component {
 public:
  void OnCreate() override;
  void OnDestroy() override;
  void UpdateTownName(const std::string& name) { townNameText->Set(name); }
  // The camera goes there, and the thing drops into its place in a cloud of dust.
  void UpgradePart(const Ref<Component>& part, std::function<void()> onDoneCall);

  Ref<Text> townNameText;

 private:
  Ref<Pin> pin;
};
