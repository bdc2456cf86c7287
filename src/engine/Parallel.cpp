#include "engine/Parallel.h"

namespace {

// Helpers that sleep between two pieces of work. Few: drawing must leave cores to others.
class Crew {
 public:
  Crew() {
    const int helpers = std::clamp(int(std::thread::hardware_concurrency()) - 1, 0, 3);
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

  void Run(int count, const std::function<void(int)>& wanted) {
    {
      const std::lock_guard lock(mutex);
      work = &wanted;
      end = count;
      next = 0;
      busy = int(threads.size());
      ++turn;
    }
    begins.notify_all();
    TakeAll(wanted, count);
    std::unique_lock lock(mutex);
    ends.wait(lock, [&] { return busy == 0; });
  }

 private:
  void TakeAll(const std::function<void(int)>& call, int count) {
    for (int i = next++; i < count; i = next++) call(i);
  }
  void Help() {
    uint64_t seen = 0;
    std::unique_lock lock(mutex);
    for (;;) {
      begins.wait(lock, [&] { return isOver || turn != seen; });
      if (isOver) return;
      seen = turn;
      const std::function<void(int)>& call = *work;
      const int count = end;
      lock.unlock();
      TakeAll(call, count);
      lock.lock();
      if (--busy == 0) ends.notify_all();
    }
  }

  std::mutex mutex;
  std::condition_variable begins, ends;
  std::vector<std::thread> threads;
  const std::function<void(int)>* work = nullptr;
  std::atomic<int> next = 0;
  int end = 0, busy = 0;
  uint64_t turn = 0;
  bool isOver = false;
};

}  // namespace

void ParallelFor(int count, const std::function<void(int)>& work) {
  static Crew crew;
  crew.Run(count, work);
}
