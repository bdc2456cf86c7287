/*
 * Combines two values of a chain by adding them; the default is 0, which leaves a sum as it is.
 */
#pragma once

#include "core/ChainValueCalculation.h"

class ChainAddValueCalculationSystem : public ChainValueCalculationSystem {
 public:
  explicit ChainAddValueCalculationSystem(float defaultValue = 0)
      : ChainAddValueCalculationSystem("Default", defaultValue) {}
  using ChainValueCalculationSystem::ChainValueCalculationSystem;

 private:
  float Combine(float a, float b) const override { return a + b; }
};
