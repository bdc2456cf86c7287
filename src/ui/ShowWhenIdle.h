#pragma once

#include "core/PriorityQueuePipeline.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"

// For a screen that comes by itself, when its turn in the queue has come: no window covers another, and the queue goes
// on when this one is closed. `isStillDue` is asked just before, as the player may have got meanwhile what the screen
// offers.
template <class Screen>
Routine ShowWhenIdle(PriorityQueuePipeline::Item item, std::function<bool()> isStillDue = {}) {
  co_await UIHandler::WaitUntilIdle(1);
  if (isStillDue && !isStillDue()) co_return;
  const Ref<Screen> screen = UIManager::GetScreen<Screen>();
  screen->onScreenHide = [item = std::move(item)](BaseScreen&) mutable { item.reset(); };
  screen->Display();
  UIHandler::Instance()->BlockPopupInputBriefly(0.5f);
}
