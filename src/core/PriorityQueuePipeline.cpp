#include "core/PriorityQueuePipeline.h"

#include "engine/Component.h"
#include "engine/Log.h"

bool PriorityQueuePipeline::PipelineItem::CheckIsItemInQueue() const {
  return std::any_of(pipeline.queue.begin(), pipeline.queue.end(),
                     [&](const Item& item) { return item.get() == this; });
}

void PriorityQueuePipeline::AddToQueue(const Item& item) {
  if (!item->CheckIsItemInQueue()) queue.push_back(item);
  LogInfo("Pipeline :- Queue Count {}", queue.size());
  std::stable_sort(queue.begin(), queue.end(), [](const Item& a, const Item& b) { return a->rank < b->rank; });
  CheckAndExecute();
}

void PriorityQueuePipeline::RemoveFromQueue(const Item& item) {
  std::erase(queue, item);
  if (item && item == _currentRunningItem.lock()) {
    if (item->onEnd) Guard(nullptr, "a popup's end", [&] { item->onEnd(item); });
    _currentRunningItem.reset();
  }
  CheckAndExecute();
}

void PriorityQueuePipeline::StartPipeline(bool isStart) {
  _isRunning = isStart;
  CheckAndExecute();
}

void PriorityQueuePipeline::CheckAndExecute() {
  if (!_isRunning || queue.empty() || !_currentRunningItem.expired()) return;
  const Item item = queue.front();
  queue.erase(queue.begin());
  _currentRunningItem = item;
  try {
    if (!item->onStart) throw std::logic_error("a popup without a start waited in the queue");
    item->onStart(item);
  } catch (...) {
    LogFailure(nullptr, "a popup's start");
    item->End();
  }
}
