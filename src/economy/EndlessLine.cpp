#include "economy/EndlessLine.h"

#include "economy/UpgradeLine.h"

void MakeEndless(UpgradeLine& line) {
  if (line.IsAtMaximum()) return;
  UpgradeLine::Rules rules = line.GetRules();
  rules.cap = line.Level();
  rules.milestones.clear();
  line.SetUp(line.GetBuilding(), std::move(rules));
}
