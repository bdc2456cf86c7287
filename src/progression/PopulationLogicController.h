#pragma once

// Counts who lives in the town. Nobody does yet.
struct PopulationLogicController {
  static void UpdatePopulationCount() {}
};
