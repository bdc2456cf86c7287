/*
 * Writes the game's save to disk and finds the best one to load, with a digest check when there is
 * a key. Load goes through the main file, the one before it and three backups, in the present
 * folder and in an older one, and remembers the files it had to reject. Save writes beside the
 * main file, moves rejected files away, renews the backups and only then renames the new file into
 * place. Load, Save and their helpers share the flags isMainGood and mayDeleteLegacy and the list
 * of rejected files, which Load and Save guard with one mutex. Load should come before the first
 * Save.
 */
#include "save/ThreadedFileOperations.h"

#include "engine/Component.h"
#include "engine/Format.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Texts.h"

namespace json = boost::json;

static constexpr std::chrono::minutes betweenBackups{5};

// An error while looking counts as absent and doesn't throw.
static bool Exists(const Path& path) {
  std::error_code failure;
  return std::filesystem::exists(path, failure);
}

// Without a key there is no EncryptionManager, and saves are plain JSON without a digest.
ThreadedFileOperations::ThreadedFileOperations(SaveFileOptions wanted)
    : options(std::move(wanted)),
      encryption(options.encryptionKey.empty() ? std::nullopt
                                               : std::optional<EncryptionManager>(options.encryptionKey)) {
  if (!IsPlainFileName(options.fileName)) throw std::invalid_argument(options.fileName + " is no name for a save");
}

// For "town.json" these are town.json, town_bak1.json, town_bak2.json and town_bak3.json. Callers
// take them apart by position: the main file first, then backups from newest to oldest.
std::array<Path, 4> ThreadedFileOperations::FilesIn(const Path& folder) const {
  const Path name = options.fileName;
  const auto backup = [&](int number) {
    return folder / fmt::format("{}_bak{}{}", name.stem().string(), number, name.extension().string());
  };
  return {folder / name, backup(1), backup(2), backup(3)};
}

// Where the save before the present one is kept. Backups lie minutes apart; this one is only seconds older.
static Path LastOf(const Path& main) {
  return main.parent_path() / (main.stem().string() + "_last" + main.extension().string());
}

// A later version's save must neither be passed over nor written over.
static void StopAtLaterVersion(const Path& file, std::string_view content) {
  // The start is copied because sscanf needs a terminated string, which a string_view doesn't
  // promise. "VLSAVE|v3|" stops the load; version 2 and below, or a text without this header,
  // returns quietly.
  int version = 0;
  const std::string start(content.substr(0, 20));
  if (std::sscanf(start.c_str(), "VLSAVE|v%d|", &version) != 1 || version <= 2) return;
  throw std::runtime_error(Tr("start", "newer_save", file.string()));
}

// A single damaged bit can turn version 2 into 3. With the right number in its place the digest fits again.
static std::string WithOurVersion(std::string content) {
  const std::string_view ours = EncryptionManager::IntegrityHeaderV2;
  if (content.starts_with(EncryptionManager::IntegrityHeaderPrefix) && content.size() > ours.size())
    content.replace(0, ours.size(), ours);
  return content;
}

// Accepts an object with an array "scopes", in which each entry is an object with a text as its
// name; "data" may be missing or null, but otherwise has to be an object. Anything else throws, so
// that a damaged file is rejected by Read before its contents reach the store.
json::value ThreadedFileOperations::ParseSave(std::string_view text, std::string_view what) {
  json::value document = ParseJson(text, what);
  const auto require = [](bool isFine) {
    if (!isFine) throw std::runtime_error("it holds no saved scopes");
  };
  const json::object* save = document.if_object();
  const json::value* scopes = save ? save->if_contains("scopes") : nullptr;
  require(scopes && scopes->is_array());
  for (const json::value& scope : scopes->get_array()) {
    const json::object* entry = scope.if_object();
    const json::value* name = entry ? entry->if_contains("name") : nullptr;
    const json::value* data = entry ? entry->if_contains("data") : nullptr;
    require(name && name->is_string() && (!data || data->is_null() || data->is_object()));
  }
  return document;
}

// The name of the save is part of the key, so that saves with different names keep separate lists.
static std::string LegacyKey(const SaveFileOptions& options) { return "VL_SaveLegacyHashes_" + options.fileName; }

// Files of the oldest form carry no digest. Those that lie here when digests are first used are noted, and only they
// are ever loaded: one that comes later could be from anywhere.
static void NoteLegacySaves(const std::string& key, const std::vector<Path>& files) {
  Preferences& preferences = Preferences::Get();
  // The list is made once. Even an empty one counts, which is why it is stored below when no file
  // was found.
  if (preferences.Has(key)) return;
  std::vector<std::string> known;
  for (const Path& file : files) {
    const std::optional<std::string> text = ReadFile(file);
    if (text && !text->empty() && !text->starts_with(EncryptionManager::IntegrityHeaderPrefix)) {
      known.push_back(EncryptionManager::ComputeIntegrityHash(*text));
    }
  }
  preferences.Set(key, json::string(fmt::format("{}", fmt::join(known, ","))));
  preferences.Flush();
}

// The digest is taken over the file's text as it was read, just as NoteLegacySaves did, so a noted
// file that has been changed since no longer matches.
bool ThreadedFileOperations::IsKnownLegacySave(const std::string& content) {
  const std::string known = Preferences::Get().GetText(LegacyKey(options));
  return known.find(EncryptionManager::ComputeIntegrityHash(content)) != std::string::npos;
}

// A save that the computer refuses to open may be a good one: a new town must not begin in its place.
static std::string ReadOrStop(const Path& file) {
  try {
    return ReadNeededFile(file);
  } catch (const std::exception& problem) {
    throw std::runtime_error(Tr("start", "closed_save", problem.what()));
  }
}

// False means that the next file should be tried. An exception gets out of here only when loading
// must stop: the file can't be opened, or it belongs to a later version.
bool ThreadedFileOperations::Read(const Path& file, json::value& document) {
  const std::string name = file.filename().string();
  if (!IsOrdinaryFile(file)) {
    LogError("{} is no save file. Trying next backup...", name);
    return false;
  }
  const std::string content = ReadOrStop(file);
  if (content.find_first_not_of(" \t\r\n") == content.npos) {
    LogWarning("Save file at {} is empty. Trying next...", name);
    return false;
  }
  std::string text;
  if (encryption) {
    EncryptionManager::FileFormat format = encryption->TryDecryptFromFile(content, text);
    // The second try works on a changed copy; content keeps the number it came with.
    // StopAtLaterVersion needs that number, and it may only be asked after this try, or a damaged
    // digit would be taken for a later version.
    if (format == EncryptionManager::FileFormat::Invalid)
      format = encryption->TryDecryptFromFile(WithOurVersion(content), text);
    if (format == EncryptionManager::FileFormat::Invalid) {
      StopAtLaterVersion(file, content);
      LogError("Save file {} failed the integrity check. Trying next backup...", name);
      return false;
    }
    if (format == EncryptionManager::FileFormat::Legacy && !IsKnownLegacySave(content)) {
      LogError("Save file {} has no integrity header and is not a known legacy save. Trying next backup...", name);
      return false;
    }
  }
  try {
    // ParseSave throws on a text that isn't a save. That is caught here, so a file can pass the
    // digest check and still be rejected.
    document = ParseSave(encryption ? text : content, name);
    return true;
  } catch (const std::exception& problem) {
    LogError("Failed to load {}: {}. Trying next backup...", name, problem.what());
    return false;
  }
}

// Needs a document that ParseSave has accepted; at() throws without "scopes".
static bool HasScopes(const json::value& document) { return !document.at("scopes").get_array().empty(); }

// The first good file counts; one without any scopes only when no other has some.
bool ThreadedFileOperations::LoadFrom(const Path& folder, Loaded& loaded) {
  const auto [main, newest, second, third] = FilesIn(folder);
  std::vector<Path> empty;
  // From newest to oldest: the save before the present one comes ahead of the backups, so that as
  // little play as possible is lost.
  for (const Path& file : {main, LastOf(main), newest, second, third}) {
    if (!Exists(file)) continue;
    json::value document;
    if (!Read(file, document)) {
      rejected.push_back(file);
      continue;
    }
    const bool hasScopes = HasScopes(document);
    // The first file without scopes is held as a stopgap and the search goes on. A later empty one
    // doesn't replace it, while one with scopes does.
    if (hasScopes || empty.empty()) {
      // MainFile() lies in the present folder, so whatever is found in the older folder counts as
      // a backup.
      loaded = {file == MainFile() ? LoadOutcome::Main : LoadOutcome::Backup, std::move(document)};
    }
    if (hasScopes) {
      LogInfo("Successfully loaded system from: {}", file.string());
      // Now that a fuller save is known, the empty ones are set aside too. If the main file is
      // empty and the one before it has scopes, the main file is moved away at the next save. When
      // no file has scopes they stay where they are.
      rejected.insert(rejected.end(), empty.begin(), empty.end());
      return true;
    }
    empty.push_back(file);
  }
  return !empty.empty();
}

// A save without a readable date counts as 0 and so loses to one that has a date.
double ThreadedFileOperations::SavedAt(const json::value& document) {
  const json::object* save = document.if_object();
  const json::value* date = save ? save->if_contains("lastModified") : nullptr;
  return date && date->is_string() ? ParseDate(date->get_string()).value_or(0) : 0;
}

ThreadedFileOperations::Loaded ThreadedFileOperations::Load() {
  const std::lock_guard lock(mutex);
  rejected.clear();
  // The digests must be noted before any file is read, because Read asks IsKnownLegacySave about
  // files without a header.
  if (encryption) {
    std::vector<Path> files;
    for (const Path& folder : {options.folder, options.legacyFolder}) {
      if (!folder.empty()) std::ranges::copy(FilesIn(folder), std::back_inserter(files));
    }
    NoteLegacySaves(LegacyKey(options), files);
  }
  Loaded loaded;
  bool isFound = LoadFrom(options.folder, loaded);
  // Where both folders hold saves the later one is the player's.
  if (Loaded old; !options.legacyFolder.empty() && LoadFrom(options.legacyFolder, old)) {
    // The old folder's save must be strictly later; with equal dates the present folder's stays.
    if (!isFound || SavedAt(old.document) > SavedAt(loaded.document))
      loaded = {LoadOutcome::Backup, std::move(old.document)};
    // The old files may go even if their save wasn't chosen, but not yet: DeleteLegacyFiles waits
    // until a new save is in place.
    isFound = mayDeleteLegacy = true;
  }
  // Tells RotateBackups whether the main file may be copied over a backup. After a load from a
  // backup it may not.
  isMainGood = loaded.outcome == LoadOutcome::Main;
  if (isFound) return loaded;
  // Nothing rejected means there was no file at all. Otherwise the caller learns from AllRejected
  // that the player did have saves.
  if (rejected.empty()) {
    LogInfo("No save files found (fresh install). Starting with fresh data.");
  } else {
    loaded.outcome = LoadOutcome::AllRejected;
    LogError("All save files and backups are missing or corrupted. Starting with fresh data.");
  }
  return loaded;
}

bool ThreadedFileOperations::Save(const Snapshot& snapshot) {
  // Text and encryption are done before the lock is taken, so that others wait only for the disk.
  std::string content = WriteJson(snapshot.document, {snapshot.isCompact ? 0 : 2});
  if (encryption) content = encryption->EncryptForFile(std::move(content));
  const std::lock_guard lock(mutex);
  // Snapshots may arrive out of order. If number 5 is written, a late number 4 is dropped and gets
  // the result of number 5.
  if (snapshot.number <= newestWritten) return isNewestWhole;
  const Path fresh = MainFile().string() + ".new";
  // The new content is complete on disk before any older file is moved. If one of these steps
  // fails, the snapshot's number isn't recorded and the same snapshot can be tried again.
  if (!CreateFolder(options.folder) || !WriteNewFile(fresh, content) || !SetRejectedAside()) return false;
  RotateBackups();
  if (!RenameFile(fresh, MainFile())) return false;
  // A save without scopes isn't worth a backup.
  isMainGood = HasScopes(snapshot.document);
  newestWritten = snapshot.number;
  DeleteLegacyFiles();
  // Side files follow the main file and stop at the first failure. The main file is written by
  // then and its number recorded, so a second call with this snapshot returns false without
  // writing.
  isNewestWhole = std::all_of(snapshot.sideFiles.begin(), snapshot.sideFiles.end(),
                              [&](const auto& file) { return ReplaceFile(SideFile(file.first), file.second); });
  return isNewestWhole;
}

// The worker does the writing, and done runs on the main thread. It is told false unless Save
// returned true. The task holds a pointer to this object, which has to live until the worker is
// through.
void ThreadedFileOperations::SaveLater(Snapshot snapshot, std::function<void(bool)> done) {
  worker.Do([this, snapshot = std::move(snapshot), done = std::move(done)] {
    bool isSaved = false;
    Guard(nullptr, "a background save", [&] { isSaved = Save(snapshot); });
    if (isSaved) LogInfo("Save completed: {}", MainFile().string());
    MainThread::Post([done, isSaved] { done(isSaved); });
    // Leaves the disk to other programs for a moment.
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  });
}

bool ThreadedFileOperations::SetRejectedAside() {
  while (!rejected.empty()) {
    const Path file = rejected.back();
    Path aside;
    // Looks for a free name, so that files set aside earlier are kept: town_rejected.json, then
    // town_rejected2.json and so on.
    for (int number = 1; aside.empty() || Exists(aside); ++number) {
      const std::string end = number > 1 ? std::to_string(number) : "";
      aside = file.parent_path() / (file.stem().string() + "_rejected" + end + file.extension().string());
    }
    // A file that has vanished is just struck from the list. One that can't be renamed stays on it
    // and makes the save fail, since going on could write over it; the next save tries again.
    if (Exists(file) && !RenameFile(file, aside)) return false;
    rejected.pop_back();
  }
  return true;
}

static void Move(const Path& from, const Path& to) {
  std::error_code failure;
  std::filesystem::rename(from, to, failure);
  // A folder may have that name already; RenameFile keeps it under another one.
  if (failure) RenameFile(from, to);
}

// Gives the main file another name, too: it stays in its place until the new one takes it.
static void KeepAs(const Path& main, const Path& name) {
  const Path second = name.string() + ".new";
  std::error_code failure;
  // A leftover of an earlier attempt has to go, because a hard link can't be made under a name
  // that exists.
  std::filesystem::remove(second, failure);
  std::filesystem::create_hard_link(main, second, failure);
  // On some disks a file can't have two names, so it is copied.
  if (failure) std::filesystem::copy_file(main, second, failure);
  // The finished file replaces the old backup by a rename, so a failed copy leaves that backup as
  // it was.
  if (!failure) Move(second, name);
}

// Doesn't wait for the disk: the new save is renamed after this, and that flushes the folder for all of it.
void ThreadedFileOperations::RotateBackups() {
  const auto [main, newest, second, third] = FilesIn(options.folder);
  // A main file that wasn't loaded as good, or that has no scopes, must not push out a good
  // backup.
  if (!isMainGood || !Exists(main)) return;
  KeepAs(main, LastOf(main));
  std::error_code failure;
  // A missing backup sets failure and so counts as old, and age isn't looked at. With a backup 2
  // minutes old nothing more is done unless one is wanted; at 6 minutes the row moves on. A clock
  // set back by an hour gives -60 minutes, which counts as old too, or backups would stop for that
  // hour.
  const auto age = std::filesystem::file_time_type::clock::now() - std::filesystem::last_write_time(newest, failure);
  // A computer's clock may also have been set back.
  const bool isOld = failure || age > betweenBackups || age < -betweenBackups;
  // A wanted backup replaces the newest one at once. The two older ones move on only when the time
  // is up, so frequent requests can't fill all three places with saves from the same few minutes.
  if (!isOld && !wantsBackup) return;
  wantsBackup = false;
  // The oldest place is filled first; the other way round the second backup would be overwritten
  // before it had moved on.
  if (isOld && Exists(second)) Move(second, third);
  if (isOld && Exists(newest)) Move(newest, second);
  KeepAs(main, newest);
}

void ThreadedFileOperations::DeleteLegacyFiles() {
  // The flag is taken down with the question, so the old folder is cleared once for each load that
  // found a save there.
  if (!std::exchange(mayDeleteLegacy, false)) return;
  for (const Path& file : FilesIn(options.legacyFolder)) DeleteFile(file);
  LogInfo("Old save files removed from: {}", options.legacyFolder.string());
}

// Gives the main file's text as it is, without parsing it and without turning to a backup. A
// missing file gives an empty text, and one that fails the check is returned just as it lies on
// disk, so the result need not be JSON.
std::string ThreadedFileOperations::MainText() const {
  const std::string path = MainFile().string();
  const std::optional<std::string> content = ReadFile(path);
  if (!content) {
    LogInfo("No save file found at: {}", path);
    return "";
  }
  std::string text = *content;
  if (!encryption) {
    LogInfo("System loaded from: {}", path);
  } else if (encryption->TryDecryptFromFile(*content, text) != EncryptionManager::FileFormat::Invalid) {
    LogInfo("System loaded (decrypted) from: {}", path);
  } else {
    LogError("Decryption failed: Save file integrity check failed");
    return *content;
  }
  return text;
}

// The name of the save itself is refused, or a record would replace the main file.
Path ThreadedFileOperations::SideFile(const std::string& name) const {
  if (!IsPlainFileName(name) || name == options.fileName)
    throw std::invalid_argument(name + " is no name for a record's file");
  return options.folder / name;
}

std::optional<std::string> ThreadedFileOperations::ReadSideFile(const std::string& name) const {
  return ReadFile(SideFile(name));
}

void ThreadedFileOperations::SetSideFileAside(const std::string& name) {
  const Path file = SideFile(name);
  if (Exists(file)) RenameFile(file, file.string() + ".rejected");
}

void ThreadedFileOperations::DeleteFiles() {
  // Saves still waiting must be over first; one that ran later would bring the files back.
  worker.Finish();
  for (const Path& file : FilesIn(options.folder)) DeleteFile(file);
  DeleteFile(LastOf(MainFile()));
}
