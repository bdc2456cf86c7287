#pragma once

#include <list>

#include "engine/Event.h"

// A number that several sources change without knowing of each other: each sets the value of its own handler, and the
// chain puts them together. While there is no handler the default counts; with handlers it doesn't take part.
class ChainValueCalculationSystem {
 public:
  class MultiData {
   public:
    MultiData(ChainValueCalculationSystem& chain, std::string contextName)
        : contextName(std::move(contextName)), chain(chain) {}
    // To be called after a change of the value, which counts only then.
    void UpdateValue() { chain.Recalculate(); }

    float value = 0;
    const std::string contextName;

   private:
    ChainValueCalculationSystem& chain;
  };

  ChainValueCalculationSystem(std::string title, float defaultValue)
      : m_title(std::move(title)), defaultValue(defaultValue), currentFinalValue(defaultValue) {}
  virtual ~ChainValueCalculationSystem() = default;
  ChainValueCalculationSystem(const ChainValueCalculationSystem&) = delete;

  float GetValue() const { return currentFinalValue; }
  bool HasHandler(std::string_view id) const { return FindHandler(id) != nullptr; }
  // A handler stays where it is until it is removed. Two may bear the same id; by the id the first is found.
  MultiData& GetNewHandler(const std::string& id) { return chain.emplace_back(*this, id); }
  // Throws when there is none.
  MultiData& GetExistingHandler(std::string_view id);
  MultiData& GetHandlerExistingOrNew(const std::string& id);
  bool RemoveHandlerIfExist(std::string_view id);
  // Returns whether the handler was there.
  bool RemoveHandler(const MultiData& handler);
  void RemoveAllLocks();

  // After each new calculation, whether the value changed or not.
  Event<> onValueChanged;
  std::string m_title;

 protected:
  virtual float Combine(float a, float b) const = 0;

 private:
  const MultiData* FindHandler(std::string_view id) const;
  void Recalculate();

  const float defaultValue;
  float currentFinalValue;
  std::list<MultiData> chain;
};

class ChainMultiplierValueCalculationSystem : public ChainValueCalculationSystem {
 public:
  explicit ChainMultiplierValueCalculationSystem(float defaultValue = 1)
      : ChainMultiplierValueCalculationSystem("Default", defaultValue) {}
  using ChainValueCalculationSystem::ChainValueCalculationSystem;

 private:
  float Combine(float a, float b) const override { return a * b; }
};
