#include "hubs/LearnOrders.h"

#include "tutorials/TutorialEntries.h"

std::vector<FTUE_Data> LearnOrders(const Ref<OrderHub>& hub, const std::string& building, std::vector<int> firstOrder,
                                   std::function<void()> closeScreen) {
  using E = TutorialEntries;
  const auto isAccepted = [hub] { return !hub->Is(OrderStatus::OrderToAccept); };
  const auto acceptButton = [] { return E::FindNamed("accept"); };
  return {E::Unlock(building),
          E::Explain(building),
          {.localizedString = building + "_orders",
           .typeOfExpression = TypeOfExpression::Excited,
           .prepare = [hub, firstOrder = std::move(firstOrder)] { hub->SetFirstOrder(firstOrder); },
           .light = [name = hub->rules.name] { return E::FindNamed(name); },
           .isOver = [=] { return isAccepted() || acceptButton(); }},
          {.localizedString = building + "_accept",
           .typeOfExpression = TypeOfExpression::Happy,
           .delayTime = 0.5f,
           .light = acceptButton,
           .onTap = std::move(closeScreen),
           .isOver = isAccepted}};
}
