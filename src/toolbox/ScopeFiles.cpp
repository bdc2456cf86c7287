/*
 * Writes each scope of a store to a JSON file of its own and reads it back. Saving goes from
 * Collect, which reads the store, to Write, which touches only files. Loading goes from Paths
 * through Read to Apply, which alone changes the store. The Async forms give just the file step to
 * the worker.
 */
#include "toolbox/ScopeFiles.h"

ScopeFiles::ScopeFiles(EnhancedScopedDataSystem& store, const SaveFileOptions& options)
    : store(store), folder(options.folder), stem(Path(options.fileName).stem().string()) {
  if (!options.encryptionKey.empty()) encryption.emplace(options.encryptionKey);
}

// Scopes may come from another device; none of them may lead out of the folder.
Path ScopeFiles::FileOf(const DataScope& scope) const {
  const std::string name = fmt::format("{}_{}.json", stem, scope.Name);
  // Thrown while Collect or Paths still builds its list, so one bad name stops the whole save or
  // load before a file is touched.
  if (!IsPlainFileName(name)) throw std::invalid_argument(scope.Name + " can't be the name of a file");
  return folder / name;
}

std::vector<Path> ScopeFiles::Paths() const {
  std::vector<Path> paths;
  for (const auto& scope : store.GetAllScopes()) paths.push_back(FileOf(*scope));
  return paths;
}

std::vector<std::pair<Path, std::string>> ScopeFiles::Collect() const {
  std::vector<std::pair<Path, std::string>> files;
  for (const auto& scope : store.GetAllScopes()) {
    // One record has to be a complete scope entry, since Apply puts it unchanged into a "scopes"
    // list.
    const boost::json::value record{{"name", scope->Name},
                                    {"description", scope->Description},
                                    {"cloudSyncEnabled", scope->CloudSyncEnabled},
                                    {"data", scope->GetAllData()}};
    files.emplace_back(FileOf(*scope), WriteJson(record, {2}));
  }
  return files;
}

bool ScopeFiles::Write(const std::vector<std::pair<Path, std::string>>& files) const {
  bool isSaved = CreateFolder(folder);
  // &= doesn't stop at a failure: the other files are still written, and the result is false if
  // one of them or the folder failed.
  for (const auto& [file, text] : files)
    isSaved &= ReplaceFile(file, encryption ? encryption->EncryptForFile(text) : text);
  if (isSaved) LogInfo("System saved to multiple files in: {}", folder.string());
  return isSaved;
}

ScopeFiles::Texts ScopeFiles::Read(const std::vector<Path>& files) const {
  Texts texts;
  for (const Path& file : files) {
    std::optional<std::string> text = ReadFile(file);
    // A file that can't be read gives no record, so the load goes on with the others.
    if (!text) continue;
    // A file that was never scrambled is read as it is.
    std::string plain;
    const bool isScrambled =
        encryption && encryption->TryDecryptFromFile(*text, plain) == EncryptionManager::FileFormat::Valid;
    texts.push_back(isScrambled ? std::move(plain) : std::move(*text));
  }
  return texts;
}

void ScopeFiles::Apply(const Texts& records) {
  // A broken file costs only its own scope.
  for (const std::string& record : records) store.LoadSystemFromJson(fmt::format("{{\"scopes\":[{}]}}", record));
  LogInfo("System loaded from multiple files in: {}", folder.string());
}

Answer<bool> ScopeFiles::SaveToMultipleFilesAsync() {
  const Answer<bool> answer;
  // Collect runs here, in the caller, before the worker gets the job, so what the game changes
  // afterwards isn't in these files.
  worker.Do([this, answer, files = Collect()] {
    MainThread::Post([answer, isSaved = Write(files)] { answer.Give(isSaved); });
  });
  return answer;
}

Answer<> ScopeFiles::LoadFromMultipleFilesAsync() {
  const Answer<> answer;
  worker.Do([this, answer, files = Paths()] {
    MainThread::Post([this, alive = std::weak_ptr(life), answer, records = Read(files)] {
      if (!alive.expired()) Apply(records);
      // Given even when the records were dropped, so that who waits for the answer can go on.
      answer.Give();
    });
  });
  return answer;
}
