#include "engine/File.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/Log.h"

namespace {

const char temporaryEnd[] = ".new";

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

}  // namespace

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
  if (S_ISREG(status.st_mode)) content.reserve(size_t(status.st_size));
  char buffer[65536];
  for (;;) {
    const ssize_t count = read(file.number, buffer, sizeof buffer);
    if (count < 0 && errno == EINTR) continue;
    check(count >= 0);
    if (count == 0) return content;
    content.append(buffer, size_t(count));
  }
}

std::optional<std::string> ReadFile(const Path& path) {
  if (access(path.c_str(), F_OK) != 0 && errno == ENOENT) return {};
  try {
    return ReadNeededFile(path);
  } catch (const std::runtime_error& problem) {
    LogError("{}", problem.what());
    return {};
  }
}

bool WriteNewFile(const Path& path, std::string_view content) {
  Descriptor file{open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
  if (file.number >= 0 && WriteAll(file.number, content) && fsync(file.number) == 0 && file.Close()) return true;
  LogError("{}: can't be written: {}", path.string(), Reason());
  unlink(path.c_str());
  return false;
}

bool RenameFile(const Path& from, const Path& to) {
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
  file = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0) close(std::exchange(file, -1));
}

FolderLock::~FolderLock() {
  if (file >= 0) close(file);
}
