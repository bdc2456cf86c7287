#include "hubs/RandomOrderGenerator.h"

#include <numeric>

#include "engine/Engine.h"
#include "engine/Log.h"

int WeightedRandom::GetRandom() const {
  const float drawn = Engine::Get().random.Float(0, total);
  for (const auto& [id, end] : list) {
    if (drawn < end) return id;
  }
  return -1;
}

std::vector<int> RandomOrderGenerator::MagicNumberGenerate(int total, int count) {
  std::vector<int> parts(size_t(count), 0);
  if (total == 0) return parts;
  int left = total;
  for (int i = 0; i < count - 1; ++i) {
    const int most = std::min(left - 2 * (count - i), total / (count - 1 - i));
    left -= parts[size_t(i)] = Engine::Get().random.Int(2, most);
  }
  parts.back() = left;
  return parts;
}

RandomOrderGenerator::Order RandomOrderGenerator::GetRandomCombo(int combination) const {
  static const std::vector<std::vector<size_t>> kinds{{0}, {1}, {2}, {0, 1}, {1, 2}, {2, 0}, {0, 1, 2}};
  if (combination < 0 || combination > 6) LogError("Invalid Number"), combination = 6;
  const std::vector<size_t>& chosen = kinds[size_t(combination)];
  const std::vector<int> parts = MagicNumberGenerate(Engine::Get().random.Int(from, below), int(chosen.size()));
  Order order(3, 0);
  for (size_t i = 0; i < chosen.size(); ++i) order[chosen[i]] = parts[i];
  return order;
}

RandomOrderGenerator::Order RandomOrderGenerator::GetRandomCombo(float singleWeight, float doubleWeight,
                                                                 float tripleWeight) const {
  WeightedRandom combinations;
  for (int combination = 0; combination < 7; ++combination)
    combinations.Add(combination, combination < 3 ? singleWeight : combination < 6 ? doubleWeight : tripleWeight);
  return GetRandomCombo(combinations.GetRandom());
}

RandomOrderGenerator::Order RandomOrderGenerator::IfValid(Order order) {
  if (std::ranges::min(order) < 0) {
    LogError("Order should not contain negative numbers");
  } else if (std::accumulate(order.begin(), order.end(), 0) > 5) {
    return order;
  } else {
    LogWarning("Order total should be > 5");
  }
  return {2, 2, 2};
}
