#pragma once

#include "engine/MainThread.h"
#include "platform/Answer.h"
#include "save/EnhancedScopedDataSystem.h"

// Keeps a store in a file for each scope, such as player_data_global.json, so that tools can look at one or bring it
// back. With a key they are scrambled like the save. The game itself saves all scopes in one file.
class ScopeFiles {
 public:
  ScopeFiles(EnhancedScopedDataSystem& store, const SaveFileOptions& options);

  bool SaveToMultipleFiles() const { return Write(Collect()); }
  // Only for scopes that the store holds.
  void LoadFromMultipleFiles() { Apply(Read(Paths())); }
  // Saves and loads in the same way, but on a thread, so that the game goes on.
  Answer<bool> SaveToMultipleFilesAsync();
  Answer<> LoadFromMultipleFilesAsync();

 private:
  using Texts = std::vector<std::string>;
  Path FileOf(const DataScope& scope) const;
  std::vector<Path> Paths() const;
  std::vector<std::pair<Path, std::string>> Collect() const;
  bool Write(const std::vector<std::pair<Path, std::string>>& files) const;
  Texts Read(const std::vector<Path>& files) const;
  void Apply(const Texts& records);

  EnhancedScopedDataSystem& store;
  const Path folder;
  const std::string stem;
  std::optional<EncryptionManager> encryption;
  // What a thread has read is dropped if this object is gone by then.
  std::shared_ptr<int> life = std::make_shared<int>();
  Worker worker;
};
