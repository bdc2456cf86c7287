#include "ui/BestBuys.h"

#include "engine/Screen.h"
#include "ui/MissionWishes.h"
#include "ui/TownBuilding.h"

// What a mission asks for counts as free.
static IdleCurrency BestPrice(TownBuilding& building) {
  std::optional<IdleCurrency> best;
  for (const UpgradeLine* line : building.Lines()) {
    if (!building.IsGoodBuy(*line)) continue;
    const IdleCurrency price = MissionWishes::AskFor(*line) ? IdleCurrency() : line->Price();
    if (!best || price < *best) best = price;
  }
  return best.value_or(IdleCurrency());
}

// Whether no bar or badge lies over an arrow.
static bool IsFree(const Pin& arrow) {
  const Ref<Widget> top = Ui::At(arrow.Area().Center());
  return !top || top->object->FindAbove<Pin>();
}

void BestBuys::OnSeen() {
  constexpr double pause = 0.5;
  constexpr size_t most = 3;
  constexpr float quiet = 0.5f;
  if (Time::Now(Clock::Real) < next) return;
  next = Time::Now(Clock::Real) + pause;
  const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
  std::vector<std::pair<IdleCurrency, Ref<Pin>>> arrows;
  for (const Object* sign : Ui::Root(Layer::Pins).Children()) {
    if (!sign->IsShown() || sign->name != "upgrade sign") continue;
    const Ref<Pin> pin = sign->Find<Pin>();
    const Ref<TownBuilding> building = pin->target ? pin->target->object->FindAbove<TownBuilding>() : nullptr;
    if (building && screen.Contains(pin->Area().Center())) arrows.emplace_back(BestPrice(*building), pin);
  }
  std::stable_sort(arrows.begin(), arrows.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  size_t large = 0;
  for (const auto& [price, arrow] : arrows) {
    const bool isLarge = large < most && IsFree(*arrow);
    large += isLarge;
    const float size = isLarge ? 1 : quiet;
    if (!HasTweens(arrow) && arrow->object->LocalScale().x != size) Scale(arrow, size, 0.25f).On(Clock::Real);
  }
}
