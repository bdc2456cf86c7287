/*
 * Keeps a queue in which the first command runs and the rest wait. FireCommand appends,
 * CheckAndFire starts the front one if none is running, and ReleaseCommand takes it out and starts
 * the next, so a command that is never released holds up those behind it until Clear.
 */
#include "toolbox/CommandManager.h"

#include "engine/Component.h"
#include "engine/PerGame.h"
#include "toolbox/MyReflectionUtility.h"

// The commands in their order. While isBusy the first one is running.
static PerGame<std::deque<CommandManager::Command>> queue;
static PerGame<bool> isBusy;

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
  isBusy = true;
  // The copy keeps the command alive: Execute may release it at once, which erases it from the
  // queue while it still runs.
  const Command next = queue->front();
  next->Execute();
}

void CommandManager::ReleaseCommand(const Command& command) {
  const auto found = std::find(queue->begin(), queue->end(), command);
  if (found == queue->end()) return;
  // A command that still waits can be withdrawn, too; then the running one goes on.
  if (found == queue->begin()) isBusy = false;
  queue->erase(found);
  CheckAndFire();
}

bool CommandManager::IsBusy() { return isBusy; }

void CommandManager::Clear() {
  // A command that is running isn't stopped; when it releases itself later, it is no longer found
  // and nothing happens.
  queue->clear();
  isBusy = false;
}

void ICommandSequenceExecute::ReleaseResources() { CommandManager::ReleaseCommand(shared_from_this()); }

// Calls back when its turn comes.
struct CallMethodCommand : ICommandSequenceExecute {
  explicit CallMethodCommand(std::function<void()> action) : action(std::move(action)) {}
  void Execute() override {
    action();
    ReleaseResources();
  }
  const std::function<void()> action;
};

void DynamicCommandListController::Execute() {
  *isDone = false;
  for (const std::string& name : commandTypes) {
    const auto command = MyReflectionUtility::CreateInstance<ICommandSequenceExecute>(name);
    if (command) CommandManager::FireCommand(command);
  }
  // Queued last, so its turn comes after the named ones are released; with an idle queue and no
  // known names it runs at once.
  CommandManager::FireCommand(std::make_shared<CallMethodCommand>([isDone = isDone] { *isDone = true; }));
}

void BindVisualPartWithFactoryCommand::Execute() { LogError("BindVisualPartWithFactoryCommand"); }
