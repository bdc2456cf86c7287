#include <benchmark/benchmark.h>

#include "economy/IdleCurrency.h"

// What an amount costs beside a plain double: sums and comparisons within three times as much, a text under 200 ns.
template <class Number>
static std::vector<Number> Incomes() {
  std::vector<Number> incomes;
  for (int i = 0; i < 1000; ++i) incomes.push_back(Number(i * 37 % 1000 + 0.5));
  return incomes;
}

template <class Number>
static void AddAmounts(benchmark::State& state) {
  const std::vector<Number> incomes = Incomes<Number>();
  for (auto _ : state) {
    Number sum = 0;
    for (const Number& income : incomes) sum += income;
    benchmark::DoNotOptimize(sum > 0);
  }
  state.SetItemsProcessed(state.iterations() * int64_t(incomes.size()));
}
BENCHMARK(AddAmounts<double>);
BENCHMARK(AddAmounts<IdleCurrency>);

template <class Number>
static void CompareAmounts(benchmark::State& state) {
  const std::vector<Number> incomes = Incomes<Number>();
  const Number price = 500;
  for (auto _ : state) {
    int affordable = 0;
    for (const Number& income : incomes) affordable += income >= price;
    benchmark::DoNotOptimize(affordable);
  }
  state.SetItemsProcessed(state.iterations() * int64_t(incomes.size()));
}
BENCHMARK(CompareAmounts<double>);
BENCHMARK(CompareAmounts<IdleCurrency>);

static void FormatAmount(benchmark::State& state) {
  const IdleCurrency amounts[] = {12, 1234, 5.67e7, 8.9e13, 1.234e40};
  size_t next = 0;
  for (auto _ : state) benchmark::DoNotOptimize(amounts[next++ % std::size(amounts)].ToShortString());
}
BENCHMARK(FormatAmount);
