#include "engine/Component.h"

struct RunningRoutine {
  EntityId owner;
  Routine::Handle outermost;
  // The routine and those it awaits, the innermost last. Only the innermost runs.
  std::vector<Routine::Handle> stack;
  Wait wait{Wait::Kind::Frame};
  uint64_t waitBegan = 0;
  bool isStepping = false;
  bool isStopped = false;

  ~RunningRoutine() { outermost.destroy(); }
};

namespace {

std::vector<std::shared_ptr<RunningRoutine>> all;
bool hasStopped = false;
RunningRoutine* current = nullptr;

bool IsOver(RunningRoutine& routine, uint64_t frame) {
  const Wait& wait = routine.wait;
  if (routine.waitBegan == frame) return false;
  switch (wait.kind) {
    case Wait::Kind::Frame:
      return double(frame) >= wait.until;
    case Wait::Kind::Game:
      return Time::Now(Clock::Game) >= wait.until;
    case Wait::Kind::Real:
      return Time::Now(Clock::Real) >= wait.until;
    case Wait::Kind::Wall:
      return Time::Now(Clock::Wall) >= wait.until;
    default:
      return wait.isOver(wait.data);
  }
}

void Stop(RunningRoutine& routine) {
  routine.isStopped = true;
  hasStopped = true;
}

// Goes on with the innermost routine until one of them waits or the outermost is over.
void Resume(RunningRoutine& routine) {
  RunningRoutine* before = std::exchange(current, &routine);
  routine.isStepping = true;
  while (!routine.isStopped) {
    const Routine::Handle innermost = routine.stack.back();
    innermost.resume();
    if (innermost.done()) {
      routine.stack.pop_back();
      if (!routine.stack.empty()) continue;
      Stop(routine);
      if (innermost.promise().failure) {
        Guard(Entity::Find(routine.owner), "a routine", [&] { std::rethrow_exception(innermost.promise().failure); });
      }
    } else if (routine.stack.back() == innermost) {
      break;
    }
  }
  routine.isStepping = false;
  current = before;
}

}  // namespace

void Routine::Nested::await_suspend(std::coroutine_handle<>) { current->stack.push_back(handle); }

void Wait::await_suspend(std::coroutine_handle<>) {
  current->wait = *this;
  current->waitBegan = Time::FrameNumber();
}

Wait Frames(int count) { return {Wait::Kind::Frame, double(Time::FrameNumber()) + count}; }
Wait GameSeconds(float seconds) { return {Wait::Kind::Game, Time::Now(Clock::Game) + seconds}; }
Wait RealSeconds(float seconds) { return {Wait::Kind::Real, Time::Now(Clock::Real) + seconds}; }

void RoutineHandle::Stop() {
  if (const auto running = routine.lock()) ::Stop(*running);
}

bool RoutineHandle::IsRunning() const {
  const auto running = routine.lock();
  return running && !running->isStopped;
}

RoutineHandle Routines::Start(const Entity* owner, Routine routine) {
  auto running = std::make_shared<RunningRoutine>();
  running->owner = owner->Id();
  running->outermost = std::exchange(routine.handle, {});
  running->stack.push_back(running->outermost);
  all.push_back(running);
  Resume(*running);
  RoutineHandle handle;
  handle.routine = running;
  return handle;
}

void Routines::StopAllOf(const Entity* owner) {
  for (const auto& routine : all) {
    if (routine->owner == owner->Id()) Stop(*routine);
  }
}

void Routines::Step() {
  const uint64_t frame = Time::FrameNumber();
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    RunningRoutine& routine = *all[i];
    if (routine.isStopped) continue;
    bool isOver = false;
    try {
      isOver = IsOver(routine, frame);
    } catch (...) {
      LogFailure(Entity::Find(routine.owner), "a routine's condition");
      Stop(routine);
    }
    if (isOver) Resume(*std::shared_ptr(all[i]));
  }
  FreeStopped();
}

void Routines::FreeStopped() {
  if (!hasStopped) return;
  hasStopped = false;
  // Destroyed only after the list is in order again: what these routines hold may start or stop others when it goes.
  std::vector<std::shared_ptr<RunningRoutine>> ended;
  std::erase_if(all, [&](auto& routine) {
    if (!routine->isStopped || routine->isStepping) return false;
    ended.push_back(std::move(routine));
    return true;
  });
}

void Routines::Clear() { std::exchange(all, {}).clear(); }
size_t Routines::Count() { return all.size(); }
