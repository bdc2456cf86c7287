#pragma once

#include "engine/Component.h"

class UpgradeLine;

// Tells analytics what goes on in town: missions, upgrades, incidents, chapters.
class GameReports : public Component {
 public:
  void OnCreate() override;

 private:
  void Begin();
  // For what goes along with each event.
  static void DescribeTown();
  void WatchScreens();
  void WatchMissions();
  // What was bought while a screen was open: one event for each currency in turn.
  static void ReportUpgrades(const UpgradeLine& line);
};
