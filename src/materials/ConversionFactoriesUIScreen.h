#pragma once

#include "ui/BuildingPanel.h"

class ConversionProcessingLogicController;

// The panel of the three works: a line for each, and what the new town's client still waits for.
class ConversionFactoriesUIScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "Conversion Factories"; }
  void OnCreate() override;
  void OpenAt(const Ref<ConversionProcessingLogicController>& works);

 protected:
  void Fill() override;
  void Refresh() override;
  void TurnTo(const UpgradeLine& line) override;
  bool TurnsToMissions() const override { return false; }
  Ref<TownBuilding> Home() const override;

 private:
  // Where trucks stand in line.
  static std::string NamesOfQueues();
  // What the running order still lacks, by works.
  static std::string CountOrder();

  Ref<InfoRow> news;
  // The works that was tapped, or whose line was raised last.
  Ref<ConversionProcessingLogicController> home;
};
