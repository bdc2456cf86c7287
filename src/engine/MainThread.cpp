#include "engine/MainThread.h"

#include "engine/Component.h"

static std::mutex postMutex;
static std::vector<std::function<void()>> posted;

void MainThread::Post(std::function<void()> call) {
  const std::lock_guard lock(postMutex);
  posted.push_back(std::move(call));
}

void MainThread::RunPosted() {
  std::vector<std::function<void()>> calls;
  {
    const std::lock_guard lock(postMutex);
    calls.swap(posted);
  }
  for (const auto& call : calls) Guard(nullptr, "a posted call", call);
}

Worker::Worker() : thread([this] { Run(); }) {}

Worker::~Worker() {
  {
    const std::lock_guard lock(mutex);
    isStopping = true;
  }
  changed.notify_all();
  thread.join();
}

void Worker::Do(std::function<void()> work) {
  {
    const std::lock_guard lock(mutex);
    queue.push_back(std::move(work));
  }
  changed.notify_all();
}

void Worker::Finish() {
  std::unique_lock lock(mutex);
  changed.wait(lock, [&] { return queue.empty() && !isBusy; });
}

bool Worker::Finish(std::chrono::seconds longest) {
  std::unique_lock lock(mutex);
  return changed.wait_for(lock, longest, [&] { return queue.empty() && !isBusy; });
}

void Worker::Run() {
  std::unique_lock lock(mutex);
  for (;;) {
    changed.wait(lock, [&] { return !queue.empty() || isStopping; });
    if (queue.empty()) return;
    const std::function<void()> work = std::move(queue.front());
    queue.pop_front();
    isBusy = true;
    lock.unlock();
    Guard(nullptr, "a worker's task", work);
    lock.lock();
    isBusy = false;
    changed.notify_all();
  }
}
