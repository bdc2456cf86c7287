#pragma once

// Brings what other threads found out back to the game's own thread.
struct MainThread {
  // From any thread; the calls run once a frame, in order.
  static void Post(std::function<void()> call);
  static void RunPosted();
};

// One thread that does one thing after the other. Stopping finishes what is queued.
class Worker {
 public:
  Worker();
  ~Worker();
  void Do(std::function<void()> work);
  // Waits until everything queued so far is done.
  void Finish();
  // The same, but no longer than this. False when something still runs.
  bool Finish(std::chrono::seconds longest);

 private:
  void Run();

  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::function<void()>> queue;
  bool isBusy = false;
  bool isStopping = false;
  std::thread thread;
};
