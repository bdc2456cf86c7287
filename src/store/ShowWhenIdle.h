#pragma once

#include "core/PriorityQueuePipeline.h"
#include "toolbox/OfferTurn.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"

// For a screen that comes by itself, when its turn in the queue has come: no window covers another, and the queue goes
// on when this one is closed.
// One that sells takes its turn among the offers.
template <class Screen>
Routine ShowWhenIdle(PriorityQueuePipeline::Item item, bool isOffer = false) {
  if (isOffer) {
    co_await OfferTurn::Wait(1);
  } else {
    co_await UIHandler::WaitUntilIdle(1);
  }
  auto turn = isOffer ? std::make_shared<OfferTurn>() : nullptr;
  const Ref<Screen> screen = UIManager::GetScreen<Screen>();
  screen->onScreenHide = [item = std::move(item), turn](BaseScreen&) mutable {
    item.reset();
    turn.reset();
  };
  screen->Display();
}
