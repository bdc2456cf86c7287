#pragma once

// Something to do at once.
struct ICommandExecute {
  virtual ~ICommandExecute() = default;
  virtual void Execute() = 0;
};

// Something that takes time: the next one waits until it calls CommandManager::ReleaseCommand.
struct ICommandSequenceExecute : ICommandExecute, std::enable_shared_from_this<ICommandSequenceExecute> {
  // Lets the next one begin.
  void ReleaseResources();
};
// A command that sets up a scene.
struct IGameSetup : ICommandSequenceExecute {};

// Runs commands that take time one after the other.
struct CommandManager {
  using Command = std::shared_ptr<ICommandSequenceExecute>;

  static void FireInstantCommand(ICommandExecute& command);
  static void FireCommand(const Command& command);
  static void ReleaseCommand(const Command& command);
  static bool IsBusy();
  static void Clear();

 private:
  static void CheckAndFire();
};

// Queues the commands that data names, and knows when the last of them is over.
class DynamicCommandListController {
 public:
  explicit DynamicCommandListController(std::vector<std::string> commandTypes)
      : commandTypes(std::move(commandTypes)) {}
  // Unknown names are passed over.
  void Execute();
  bool IsDone() const { return *isDone; }

 private:
  const std::vector<std::string> commandTypes;
  // The last command sets this, which may happen after this object is gone.
  const std::shared_ptr<bool> isDone = std::make_shared<bool>(true);
};

// Stands in the queue for the work that ties a building to its looks. It does nothing itself, so whoever queues it
// releases it.
struct BindVisualPartWithFactoryCommand : IGameSetup {
  void Execute() override;
};
