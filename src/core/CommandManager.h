#pragma once

// Something to do at once.
struct ICommandExecute {
  virtual ~ICommandExecute() = default;
  virtual void Execute() = 0;
};

// Something that takes time: the next one waits until it calls CommandManager::ReleaseCommand.
struct ICommandSequenceExecute : ICommandExecute, std::enable_shared_from_this<ICommandSequenceExecute> {};

// Runs such commands one after the other.
struct CommandManager {
  using Command = std::shared_ptr<ICommandSequenceExecute>;

  static void FireInstantCommand(ICommandExecute& command);
  static void FireCommand(const Command& command);
  static void ReleaseCommand(const Command& command);
  static bool IsBusy();
  static void Clear();

  // Commands that designers call by name: Register("OpenGate", [] { return std::make_shared<OpenGate>(); }).
  static void Register(const std::string& name, std::function<Command()> create);
  // Queues them and calls back after the last; unknown names are passed over.
  static void FireByName(const std::vector<std::string>& names, std::function<void()> done);

 private:
  static void CheckAndFire();
};
