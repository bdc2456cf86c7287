#pragma once

#include "core/Singleton.h"
#include "engine/GroundBox.h"
#include "engine/Widget.h"

// The board that greets people with the town's name, across the street from the first house. It is put up when the
// player becomes mayor.
class TownBoardHandler : public SingletonBaseController<TownBoardHandler> {
 public:
  static void PutUp();
  // Where it stands, and what lies before it: no tree hides the name.
  static GroundBox Ground();
  void OnCreate() override;
  void OnDestroy() override;
  // Shows and stores the name, without < and >, which would be read as marks for colours or icons. An empty name
  // changes nothing.
  void UpdateTownName(std::string name);
  // Leads the camera to the part, which drops into its place in a cloud of dust.
  void UpgradePart(const Ref<Component>& part, std::function<void()> onDoneCall);

  Ref<Text> townNameText;

 private:
  Ref<Pin> pin;
};
