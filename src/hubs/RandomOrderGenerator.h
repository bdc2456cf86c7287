#pragma once

// Draws one of several, each as often as its weight says.
class WeightedRandom {
 public:
  void Add(int id, float weight) { total += weight, list.emplace_back(id, total); }
  // -1 when there is nothing to draw.
  int GetRandom() const;

 private:
  // Each with the sum of the weights up to it.
  std::vector<std::pair<int, float>> list;
  float total = 0;
};

// An order for up to three kinds of goods: a total within a range, on one kind, on two or on all three.
//   RandomOrderGenerator(9, 16).GetRandomCombo(33, 33, 34)
class RandomOrderGenerator {
 public:
  using Order = std::vector<int>;
  RandomOrderGenerator(int from, int below) : from(from), below(below) {}

  // A combination from 0 to 2 is an order for one kind, from 3 to 5 for two, and any other number for all three.
  Order GetRandomCombo(int combination) const;
  // Draws a combination. The weights say how often it is for one kind, for two and for three.
  Order GetRandomCombo(float singleWeight, float doubleWeight, float tripleWeight) const;
  // The order itself or, if it asks for fewer than six things in all, two of each kind.
  static Order IfValid(Order order);
  // Divides a total by chance into so many parts: each but the last is at least 2, and the last is what is left.
  static std::vector<int> MagicNumberGenerate(int total, int count);

 private:
  int from, below;
};
