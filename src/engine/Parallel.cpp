#include "engine/Parallel.h"

namespace {

// Helpers that sleep between two pieces of work. Few: drawing must leave cores to others.
class Crew {
 public:
  Crew() {
    const int helpers = std::clamp(int(std::thread::hardware_concurrency()) - 1, 0, 5);
    for (int i = 0; i < helpers; ++i) threads.emplace_back([this] { Help(); });
  }
  ~Crew() {
    {
      const std::lock_guard lock(mutex);
      isOver = true;
    }
    begins.notify_all();
    for (std::thread& thread : threads) thread.join();
  }

  void Run(int count, const std::function<void(int)>& work) {
    const auto task = std::make_shared<Task>();
    task->work = &work;
    task->count = count;
    {
      const std::lock_guard lock(mutex);
      current = task;
    }
    begins.notify_all();
    task->TakeAll();
    // A helper that is only now waking up finds nothing left and isn't waited for.
    for (int done = task->done; done < count; done = task->done) task->done.wait(done);
  }

 private:
  struct Task {
    void TakeAll() {
      for (int i = next++; i < count; i = next++) {
        (*work)(i);
        if (++done == count) done.notify_all();
      }
    }
    const std::function<void(int)>* work;
    int count;
    std::atomic<int> next = 0, done = 0;
  };

  void Help() {
    std::shared_ptr<Task> task;
    for (;;) {
      {
        std::unique_lock lock(mutex);
        begins.wait(lock, [&] { return isOver || current != task; });
        if (isOver) return;
        task = current;
      }
      task->TakeAll();
    }
  }

  std::mutex mutex;
  std::condition_variable begins;
  std::shared_ptr<Task> current;
  std::vector<std::thread> threads;
  bool isOver = false;
};

}  // namespace

void ParallelFor(int count, const std::function<void(int)>& work) {
  static Crew crew;
  crew.Run(count, work);
}
