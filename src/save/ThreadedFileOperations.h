#pragma once

#include "engine/File.h"
#include "engine/MainThread.h"
#include "save/EncryptionManager.h"

struct SaveFileOptions {
  Path folder;
  std::string fileName = "player_data.bin";
  // Scrambles the file, which then carries a digest too; without a key it is plain JSON.
  std::string encryptionKey;
  // Where an earlier version of the game kept its saves, if anywhere.
  Path legacyFolder;
};

// What the load found. Only the first two are clean: then no save of the player's was passed over.
enum class LoadOutcome { NothingFound, Main, Backup, AllRejected };

// The store at one moment, numbered: the newest one wins, whoever writes first.
struct Snapshot {
  boost::json::value document;
  bool isCompact;
  int64_t number;
  // Texts by file name, which lie beside the save.
  std::map<std::string, std::string> sideFiles;
};

// A save's main file, the one before it, and three older backups. Nothing here loses what was good:
// - a new text takes the main file's place only when it is whole and on disk;
// - only a main file that was read or written well becomes a backup, and backups lie minutes apart;
// - what couldn't be read is set aside under another name, never written over.
class ThreadedFileOperations {
 public:
  explicit ThreadedFileOperations(SaveFileOptions options);

  // The newest good save, checked as a whole; its document is null when there is none. Throws what the player must know
  // when the save is of a later version of the game, or when the computer refuses to open it.
  struct Loaded {
    LoadOutcome outcome = LoadOutcome::NothingFound;
    boost::json::value document;
  };
  Loaded Load();
  // Answers whether this snapshot or a newer one is on disk. The main file before it may become a backup.
  bool Save(const Snapshot& snapshot);
  // Does it in the background and calls back on the game's own thread.
  void SaveLater(Snapshot snapshot, std::function<void(bool isSaved)> done);
  bool IsEncrypted() const { return encryption.has_value(); }
  void DeleteFiles();
  // What the main file says, unscrambled unless it is damaged.
  std::string MainText() const;
  // The next save makes a backup of the last one, however young the newest is.
  void BackUpNext() { wantsBackup = true; }
  std::optional<std::string> ReadSideFile(const std::string& name) const;
  void SetSideFileAside(const std::string& name);
  // Reads the text of a save and checks it as a whole; throws when it isn't one.
  static boost::json::value ParseSave(std::string_view text, std::string_view what);
  // When the save was begun, in seconds since 1970.
  static double SavedAt(const boost::json::value& document);

 private:
  Path SideFile(const std::string& name) const;
  Path MainFile() const { return options.folder / options.fileName; }
  std::array<Path, 4> FilesIn(const Path& folder) const;
  bool Read(const Path& file, boost::json::value& document);
  bool LoadFrom(const Path& folder, Loaded& loaded);
  bool IsKnownLegacySave(const std::string& content);
  bool SetRejectedAside();
  void RotateBackups();
  void DeleteLegacyFiles();

  const SaveFileOptions options;
  const std::optional<EncryptionManager> encryption;
  // Guards the files and all below.
  std::mutex mutex;
  std::vector<Path> rejected;
  int64_t newestWritten = 0;
  // Whether the newest save is on disk together with the files beside it.
  bool isNewestWhole = true;
  bool isMainGood = false;
  bool mayDeleteLegacy = false;
  std::atomic<bool> wantsBackup = false;
  Worker worker;
};
