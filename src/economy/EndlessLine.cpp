#include "economy/EndlessLine.h"

#include "economy/UpgradeLine.h"
#include "engine/PerGame.h"

// The ids of endless lines.
static PerGame<std::set<std::string>> endless;

void MakeEndless(UpgradeLine& line) {
  if (line.IsAtMaximum()) return;
  UpgradeLine::Rules rules = line.GetRules();
  endless->insert(rules.id);
  rules.cap = line.Level();
  rules.milestones.clear();
  line.SetUp(line.GetBuilding(), std::move(rules));
}

bool IsEndless(const UpgradeLine& line) { return endless->contains(line.GetRules().id); }
