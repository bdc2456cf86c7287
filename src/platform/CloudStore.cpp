#include "platform/CloudStore.h"

#include "platform/OnlineServices.h"
#include "platform/SignIn.h"

static constexpr const char* ending = ".json";

[[noreturn]] static void Refuse(const std::string& why) { throw ServiceFailure(ServiceFailure::Kind::Refused, why); }

static Path FolderOfPlayer() {
  if (!SignIn::IsSignedIn()) Refuse("nobody is signed in");
  if (!IsPlainFileName(SignIn::PlayerId())) Refuse("the player's id is broken");
  return OnlineServices::Folder() / SignIn::PlayerId();
}

static Path FileOf(const std::string& key) {
  if (!IsPlainFileName(key)) Refuse(key + " is no key");
  return FolderOfPlayer() / (key + ending);
}

Answer<> CloudStore::Save(const Items& items) {
  return OnlineServices::Ask([&] {
    if (!CreateFolder(FolderOfPlayer())) Refuse("the cloud can't be written");
    for (const auto& [key, text] : items) {
      if (!ReplaceFile(FileOf(key), text)) Refuse(key + " can't be written");
    }
    return std::monostate();
  });
}

Answer<CloudStore::Items> CloudStore::Load(const std::set<std::string>& keys) {
  return OnlineServices::Ask([&] {
    Items items;
    for (const std::string& key : keys) {
      const Path file = FileOf(key);
      const std::optional<std::string> text = ReadFile(file);
      if (text) {
        items[key] = *text;
      } else if (std::filesystem::exists(file)) {
        Refuse(key + " can't be read");
      }
    }
    return items;
  });
}

Answer<CloudStore::Items> CloudStore::LoadAll() {
  return OnlineServices::Ask([] {
    std::set<std::string> keys;
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(FolderOfPlayer(), ignored)) {
      if (entry.path().extension() == ending) keys.insert(entry.path().stem().string());
    }
    return Load(keys).Get();
  });
}

Answer<> CloudStore::Delete(const std::string& key) {
  return OnlineServices::Ask([&] {
    if (!DeleteFile(FileOf(key))) Refuse(key + " can't be deleted");
    return std::monostate();
  });
}
