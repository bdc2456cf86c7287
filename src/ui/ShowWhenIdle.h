#pragma once

#include "core/PriorityQueuePipeline.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"

// For a screen that comes by itself, when its turn in the queue has come: no window covers another, and the queue goes
// on when this one is closed.
template <class Screen>
Routine ShowWhenIdle(PriorityQueuePipeline::Item item) {
  co_await UIHandler::WaitUntilIdle(1);
  const Ref<Screen> screen = UIManager::GetScreen<Screen>();
  screen->onScreenHide = [item = std::move(item)](BaseScreen&) mutable { item.reset(); };
  screen->Display();
}
