#include "engine/Content.h"

#include "engine/Log.h"

static std::map<std::string, std::unique_ptr<boost::json::value>>& Loaded() {
  static std::map<std::string, std::unique_ptr<boost::json::value>> loaded;
  return loaded;
}

static Path FindFolder() {
  std::error_code ignored;
  for (Path folder = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path(); folder.has_relative_path();
       folder = folder.parent_path()) {
    if (std::filesystem::is_directory(folder / "content", ignored)) return folder / "content";
  }
  return "content";
}

static Path& FolderOfContent() {
  static Path folder = FindFolder();
  return folder;
}

const Path& Content::Folder() { return FolderOfContent(); }

void Content::SetFolder(Path folder) {
  FolderOfContent() = std::move(folder);
  Loaded().clear();
}

const boost::json::value* Content::Find(const std::string& key) {
  const auto found = Loaded().find(key);
  if (found != Loaded().end()) return found->second.get();
  std::unique_ptr<boost::json::value>& place = Loaded()[key];
  const Path path = Folder() / (key + ".json");
  try {
    place = std::make_unique<boost::json::value>(ParseJson(ReadNeededFile(path), path.string()));
  } catch (const std::exception& problem) {
    LogError("{}", problem.what());
  }
  return place.get();
}

bool Content::Exists(const std::string& key) { return std::filesystem::exists(Folder() / (key + ".json")); }

std::vector<std::string> Content::List(const std::string& folder) {
  std::vector<std::string> keys;
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(Folder() / folder, ignored)) {
    if (entry.path().extension() == ".json") keys.push_back(folder + "/" + entry.path().stem().string());
  }
  std::sort(keys.begin(), keys.end());
  return keys;
}
