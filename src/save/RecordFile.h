#pragma once

#include "save/ScopeExtensions.h"

// How one record is kept in a small file of its own, beside the save.
struct FileStoreConfig {
  std::string fileName;
  // Without a key the file is plain JSON.
  std::string scrambleKey = AppStatic::DEFAULT_ENCRYPTION_CODE;
};

enum class FileLoadStatus { None, LoadedExistingFile, CreatedNewFile };

// The JSON in the file of one record. It reaches the disk right after the next save of the store, and a kill may come
// between the two. So a record that must always agree with the player's money lies in the store itself, as piggy banks
// do.
class RecordFile {
 public:
  explicit RecordFile(FileStoreConfig config) : config(std::move(config)) {}

  bool Exists() const;
  // Nothing when there is no file.
  std::optional<std::string> ReadText() const;
  // Null when there is no file.
  boost::json::value Read() const;
  void Write(std::string json) const;
  // Keeps an unreadable file under another name and says why.
  void SetAside(const std::exception& problem) const;

 private:
  const FileStoreConfig config;
};

// A record that has a file of its own. Without a readable file it has its defaults; nothing is written until it is
// saved.
template <class T>
class FileBasedSavingMechanism {
 public:
  explicit FileBasedSavingMechanism(FileStoreConfig config) : file(std::move(config)) { Load(); }

  FileLoadStatus Load() {
    savedData = T();
    try {
      const boost::json::value json = file.Read();
      if (json.is_null()) return FileLoadStatus::CreatedNewFile;
      FromJson(savedData, json, "the record");
      return FileLoadStatus::LoadedExistingFile;
    } catch (const std::exception& problem) {
      file.SetAside(problem);
      savedData = T();
      return FileLoadStatus::CreatedNewFile;
    }
  }
  void Save() { file.Write(ToJsonText(savedData)); }
  // Writes another text into the file; the record in memory stays as it is.
  void WriteToSaveFile(std::string json) { file.Write(std::move(json)); }
  void DeleteAll() {
    file.Write("null");
    savedData = T();
  }
  void OverwriteLocalSaveFile(std::string json) {
    WriteToSaveFile(std::move(json));
    Load();
  }
  std::string GetSaveFileAsJson() const { return ToJsonText(savedData); }
  bool DoesSaveFileExist() const { return file.Exists(); }

  T savedData{};

 private:
  RecordFile file;
};

// A record with a file of its own, for owners that must know whether it was there.
template <class T>
class FileBasedSavingDataModel {
 public:
  explicit FileBasedSavingDataModel(FileStoreConfig config) : savingMechanism(std::move(config)) {}

  FileLoadStatus CreateOrLoadData() { return savingMechanism.Load(); }
  FileLoadStatus ReloadData() { return savingMechanism.Load(); }
  void SaveData() { savingMechanism.Save(); }
  void SaveDataDirect(std::string json) { savingMechanism.WriteToSaveFile(std::move(json)); }
  T& model() { return savingMechanism.savedData; }

 private:
  FileBasedSavingMechanism<T> savingMechanism;
};

// A record that lies in the store itself, under the name that its file would have.
template <class T>
class HACK_FileBasedSavingMechanism {
 public:
  explicit HACK_FileBasedSavingMechanism(const FileStoreConfig& config)
      : savedData(PersistentExtension::GetModuleData<T>(config.fileName)), key(config.fileName) {}
  void Save() { PersistentExtension::SetModuleData(key, savedData); }
  void DeleteAll() { PersistentExtension::DeletePersistentKey(key); }

  T savedData;

 private:
  const std::string key;
};
