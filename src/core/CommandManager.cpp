/*
 * Runs queued commands one at a time. FireCommand appends a command and starts the front one if
 * none is running. A running command stays in the queue until ReleaseCommand removes it and starts
 * the next, so one that isn't released holds up those behind it until Clear.
 */
#include "core/CommandManager.h"

#include "engine/Component.h"
#include "engine/Log.h"
#include "engine/PerGame.h"

// The first one runs while busy.
static PerGame<std::deque<CommandManager::Command>> queue;
static PerGame<bool> isBusy;
static PerGame<std::map<std::string, std::function<CommandManager::Command()>>> known;

void CommandManager::FireInstantCommand(ICommandExecute& command) {
  LogInfo("CMD Execute : {}", ClassName(typeid(command)));
  command.Execute();
}

void CommandManager::FireCommand(const Command& command) {
  queue->push_back(command);
  CheckAndFire();
}

void CommandManager::CheckAndFire() {
  if (queue->empty() || isBusy) return;
  // Set before Execute, because a command may release itself in there; set afterwards, the flag
  // would stay on with nothing running.
  isBusy = true;
  // This copy keeps the command alive while it executes, even if it releases itself and so leaves
  // the queue.
  const Command next = queue->front();
  next->Execute();
}

void CommandManager::ReleaseCommand(const Command& command) {
  std::erase(*queue, command);
  isBusy = false;
  CheckAndFire();
}

bool CommandManager::IsBusy() { return isBusy; }

void CommandManager::Clear() {
  queue->clear();
  isBusy = false;
}

void CommandManager::Register(const std::string& name, std::function<Command()> create) {
  (*known)[name] = std::move(create);
}

// Calls back when its turn comes.
struct CallMethodCommand : ICommandSequenceExecute {
  explicit CallMethodCommand(std::function<void()> action) : action(std::move(action)) {}
  void Execute() override {
    if (action) action();
    CommandManager::ReleaseCommand(shared_from_this());
  }
  const std::function<void()> action;
};

void CommandManager::FireByName(const std::vector<std::string>& names, std::function<void()> done) {
  for (const std::string& name : names) {
    const auto found = known->find(name);
    if (found == known->end()) {
      LogError("There is no command {}", name);
    } else {
      FireCommand(found->second());
    }
  }
  // The callback is queued like a command, so even with no names it waits for what was queued
  // earlier.
  FireCommand(std::make_shared<CallMethodCommand>(std::move(done)));
}
