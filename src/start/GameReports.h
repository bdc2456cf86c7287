#pragma once

#include "engine/Component.h"

class UpgradeLine;

// Tells analytics what goes on in town: missions, upgrades, incidents, chapters.
class GameReports : public Component {
 public:
  void OnCreate() override;

 private:
  void Begin();
  // Says what goes along with each event.
  static void DescribeTown();
  void WatchScreens();
  void WatchMissions();
  // Tells what was bought while a screen was open. What was paid in another currency is another event.
  static void ReportUpgrades(const UpgradeLine& line);
};
