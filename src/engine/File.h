#pragma once

using Path = std::filesystem::path;

// The whole content, or nothing when it isn't there or can't be read (the latter is logged).
std::optional<std::string> ReadFile(const Path& path);
// Reads a file that must be there. If it can't be read, this throws a plain sentence that names it.
std::string ReadNeededFile(const Path& path);
// A file that could have been written by the game: no folder, no pipe, and not larger than any of its own.
bool IsOrdinaryFile(const Path& path);

// Replaces the whole file or leaves the old one as it was: the new text is written beside it, checked, flushed to disk
// and renamed over it. Only the owner may read it. Failure is logged and returned. Every file that must last goes
// through here. A folder in its place is kept under another name.
bool ReplaceFile(const Path& path, std::string_view content);

// The parts of ReplaceFile, for those who must do something between writing and renaming.
bool WriteNewFile(const Path& path, std::string_view content);
bool RenameFile(const Path& from, const Path& to);

bool DeleteFile(const Path& path);
bool CreateFolder(const Path& path);
// What a killed process left half-written.
void DeleteStaleTemporaries(const Path& folder);

// A single name inside a folder: nothing that leads elsewhere.
bool IsPlainFileName(std::string_view name);

// Lets only one process use a folder. The lock lies on the folder itself, so it stays whatever is deleted there. Where
// the file system knows no locks, the log says so, and the player has to take care.
class FolderLock {
 public:
  // Throws when the folder can't be opened.
  explicit FolderLock(const Path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  // False while another process holds it.
  bool IsHeld() const { return file >= 0; }

 private:
  int file = -1;
};
