#pragma once

#include "TownCopy.h"
#include "economy/DataStructure.h"
#include "economy/UpgradeLine.h"
#include "engine/Engine.h"

// What the town earns in a minute and would earn if something in it changed. A copy of the whole process lives through
// the next minutes, tells and is gone.
class Foresight {
 public:
  explicit Foresight(Engine& engine) : engine(engine) {}

  // What one more level of the line adds in a minute.
  double Gain(const UpgradeLine& line) {
    const Worth& worth = Know(line);
    const double step = Value(line, line.Level() + 1) - Value(line, line.Level());
    // A level that raises pay is worth the same, however much the town has grown since it was measured.
    if (line.GetRules().IsMoney()) return worth.ofOne * step;
    // Gems are few: for them only that counts which a level brings by itself.
    if (line.PaidIn() != Currency::Money) return Income() * worth.ofOne * step / worth.income;
    // Levels that let more trash pass are worth more in a larger town. Even one that brings nothing alone does so
    // together with others.
    const double together = 0.15 * std::abs(step) / std::max(1e-9, std::abs(Value(line, line.Level())));
    return Income() * std::max(worth.ofOne * step / worth.income, together);
  }
  // At most so many seconds old.
  double Income(double age = 120) {
    const double now = Time::Now(Clock::Real);
    if (now > incomeKnownAt + age) income = std::max(1.0, LiveOn({})), incomeKnownAt = now;
    return income;
  }
  // Another chapter has other lines.
  void Forget() { known.clear(), incomeKnownAt = -1e9; }
  // Something was bought.
  void TownChanged() { changedAt = Time::Now(Clock::Real); }

 private:
  struct Worth {
    // What one more unit of the line's value brings, in cash a minute, and what the town earned when that was measured.
    double ofOne = 0, income = 0, at = -1e9;
  };
  static double Value(const UpgradeLine& line, int level) { return line.ValueAt(level).RealValue(); }

  const Worth& Know(const UpgradeLine& line) {
    Worth& worth = known[&line];
    const double change = Income() / std::max(1.0, worth.income);
    if (Time::Now(Clock::Real) < worth.at + 7200 && change > 0.5 && change < 3) return worth;
    // Both copies must begin as the same town.
    if (incomeKnownAt <= changedAt) Income(0);
    // Enough levels at once to be seen among chance.
    const double enough = line.GetRules().IsMoney() ? 3 : 0.25, from = Value(line, line.Level());
    int to = line.Level() + 1;
    while (to < line.Cap() && std::abs(Value(line, to) - from) < enough * std::abs(from)) ++to;
    const double better = LiveOn([&] {
      while (line.Level() < to) const_cast<UpgradeLine&>(line).LevelUp();
    });
    const double rise = Value(line, to) - from;
    worth = {rise == 0 ? 0 : (better - income) / rise, income, Time::Now(Clock::Real)};
    return worth;
  }

  double LiveOn(const std::function<void()>& change) {
    TownCopy copy([&] {
      if (change) change();
      const auto cash = [] { return DataStructure::Instance()->gameCurrency().RealValue(); };
      const double before = cash();
      constexpr int minutes = 3, framesASecond = 4;
      for (int i = 0; i < minutes * 60 * framesASecond; ++i) engine.Frame(1.0f / framesASecond);
      return fmt::format("{}", (cash() - before) / minutes);
    });
    return std::stod(copy.Listen());
  }

  Engine& engine;
  std::map<const UpgradeLine*, Worth> known;
  double income = 0, incomeKnownAt = -1e9, changedAt = -1e9;
};
