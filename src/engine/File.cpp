#include "engine/File.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/Log.h"

namespace {

const char temporaryEnd[] = ".new";
// Far above all that the game writes or reads.
constexpr size_t largestFile = 256 << 20;

std::string Reason() { return std::strerror(errno); }

struct Descriptor {
  int number;
  ~Descriptor() {
    if (number >= 0) close(number);
  }
  // Closing can be the first to tell that the disk is full.
  bool Close() { return close(std::exchange(number, -1)) == 0; }
};

bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    const ssize_t written = write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    content.remove_prefix(size_t(written));
  }
  return true;
}

// A rename lasts only once the folder itself is on disk. Some file systems can't be asked for it; they do what they
// can.
void FlushFolder(const Path& folder) {
  Descriptor file{open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
  if (file.number >= 0) fsync(file.number);
}

void SetFolderAside(const Path& path) {
  std::error_code ignored;
  if (!std::filesystem::is_directory(path, ignored)) return;
  Path aside;
  for (int number = 1; aside.empty() || std::filesystem::exists(aside, ignored); ++number) {
    aside = fmt::format("{}.folder{}", path.string(), number);
  }
  if (rename(path.c_str(), aside.c_str()) == 0)
    LogWarning("{} is a folder where a file belongs; it is {} now", path.string(), aside.filename().string());
}

}  // namespace

bool IsOrdinaryFile(const Path& path) {
  struct stat status {};
  return stat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode) && size_t(status.st_size) <= largestFile;
}

std::string ReadNeededFile(const Path& path) {
  const auto check = [&](bool isFine) {
    if (isFine) return;
    if (errno == ENOENT) throw std::runtime_error(path.string() + " is missing");
    throw std::runtime_error(fmt::format("{}: can't be read: {}", path.string(), Reason()));
  };
  Descriptor file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
  check(file.number >= 0);
  struct stat status {};
  check(fstat(file.number, &status) == 0);
  std::string content;
  if (S_ISREG(status.st_mode)) content.reserve(std::min(size_t(status.st_size), largestFile));
  char buffer[65536];
  for (;;) {
    const ssize_t count = read(file.number, buffer, sizeof buffer);
    if (count < 0 && errno == EINTR) continue;
    check(count >= 0);
    if (count == 0) return content;
    content.append(buffer, size_t(count));
    if (content.size() > largestFile) throw std::runtime_error(path.string() + " is too large to be one of the game's");
  }
}

std::optional<std::string> ReadFile(const Path& path) {
  struct stat status {};
  if (stat(path.c_str(), &status) != 0 && (errno == ENOENT || errno == ENOTDIR)) return {};
  // Whoever opened a pipe would wait for ever.
  if (S_ISFIFO(status.st_mode)) {
    LogError("{} is a pipe and no file", path.string());
    return {};
  }
  try {
    return ReadNeededFile(path);
  } catch (const std::runtime_error& problem) {
    LogError("{}", problem.what());
    return {};
  }
}

bool WriteNewFile(const Path& path, std::string_view content) {
  SetFolderAside(path);
  Descriptor file{open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
  if (file.number >= 0 && WriteAll(file.number, content) && fsync(file.number) == 0 && file.Close()) return true;
  LogError("{}: can't be written: {}", path.string(), Reason());
  unlink(path.c_str());
  return false;
}

bool RenameFile(const Path& from, const Path& to) {
  SetFolderAside(to);
  if (rename(from.c_str(), to.c_str()) == 0) {
    FlushFolder(to.parent_path());
    return true;
  }
  LogError("{}: can't be renamed to {}: {}", from.string(), to.filename().string(), Reason());
  return false;
}

bool ReplaceFile(const Path& path, std::string_view content) {
  const Path fresh = path.string() + temporaryEnd;
  return WriteNewFile(fresh, content) && RenameFile(fresh, path);
}

bool DeleteFile(const Path& path) {
  if (unlink(path.c_str()) == 0 || errno == ENOENT) return true;
  LogError("{}: can't be deleted: {}", path.string(), Reason());
  return false;
}

bool CreateFolder(const Path& path) {
  std::error_code failure, ignored;
  std::filesystem::create_directories(path, failure);
  if (std::filesystem::is_directory(path, ignored)) return true;
  LogError("{}: can't be made: {}", path.string(), failure.message());
  return false;
}

void DeleteStaleTemporaries(const Path& folder) {
  std::error_code failure;
  for (const auto& entry : std::filesystem::directory_iterator(folder, failure)) {
    if (entry.path().extension() == temporaryEnd) DeleteFile(entry.path());
  }
}

bool IsPlainFileName(std::string_view name) {
  return !name.empty() && name != "." && name != ".." && name.find('/') == name.npos && name.find('\0') == name.npos;
}

FolderLock::FolderLock(const Path& folder) {
  file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (file < 0) throw std::runtime_error(fmt::format("{}: can't be opened: {}", folder.string(), Reason()));
  if (flock(file, LOCK_EX | LOCK_NB) == 0) return;
  if (errno == EWOULDBLOCK) {
    close(std::exchange(file, -1));
  } else {
    LogWarning("{}: can't be locked ({}): never play there with two copies of the game", folder.string(), Reason());
  }
}

FolderLock::~FolderLock() {
  if (file >= 0) close(file);
}
