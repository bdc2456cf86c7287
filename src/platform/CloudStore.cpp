#include "platform/CloudStore.h"

#include "engine/Digest.h"
#include "platform/OnlineServices.h"
#include "platform/SignIn.h"

namespace {

using Items = CloudStore::Items;
constexpr const char* ending = ".json";

[[noreturn]] void Refuse(const std::string& why) { throw ServiceFailure(ServiceFailure::Kind::Refused, why); }

// The records of the player who is signed in when this is made. It can be copied to another thread.
struct Records {
  Path cloud = OnlineServices::Folder();
  std::string player = SignIn::PlayerId();

  Path Folder() const {
    if (player.empty()) Refuse("nobody is signed in");
    // The folder isn't named by the player's id, as paths of files that fail are logged.
    return cloud / Sha256(player).substr(0, 32);
  }
  Path FileOf(const std::string& key) const {
    if (!IsPlainFileName(key)) Refuse(key + " is no key");
    return Folder() / (key + ending);
  }
  void Write(const std::string& key, const std::string& text) const {
    if (!OnlineServices::Write(FileOf(key), text)) Refuse(key + " can't be written");
  }
  std::optional<std::string> Read(const std::string& key) const {
    const Path file = FileOf(key);
    std::optional<std::string> text = ReadFile(file);
    if (!text && std::filesystem::exists(file)) Refuse(key + " can't be read");
    return text;
  }
  Items ReadAll(const std::set<std::string>& keys) const {
    Items items;
    for (const std::string& key : keys) {
      if (std::optional<std::string> text = Read(key)) items[key] = std::move(*text);
    }
    return items;
  }
};

}  // namespace

std::string CloudStore::MarkOf(const std::string& text) { return Sha256(text); }

Answer<> CloudStore::Save(const Items& items) {
  return OnlineServices::AskInBackground([records = Records(), items] {
    for (const auto& [key, text] : items) records.Write(key, text);
    return std::monostate();
  });
}

Answer<std::string> CloudStore::Replace(const std::string& key, const std::string& text, const std::string& seen) {
  return OnlineServices::AskInBackground([records = Records(), key, text, seen] {
    const std::optional<std::string> there = records.Read(key);
    if ((there ? MarkOf(*there) : "") != seen) Refuse("another device has saved there meanwhile");
    records.Write(key, text);
    return MarkOf(text);
  });
}

Answer<Items> CloudStore::Load(const std::set<std::string>& keys) {
  return OnlineServices::AskInBackground([records = Records(), keys] { return records.ReadAll(keys); });
}

Answer<Items> CloudStore::LoadAll() {
  return OnlineServices::AskInBackground([records = Records()] {
    std::set<std::string> keys;
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(records.Folder(), ignored)) {
      if (entry.path().extension() == ending) keys.insert(entry.path().stem().string());
    }
    return records.ReadAll(keys);
  });
}

Answer<> CloudStore::Delete(const std::string& key) {
  return OnlineServices::AskInBackground([records = Records(), key] {
    if (!DeleteFile(records.FileOf(key))) Refuse(key + " can't be deleted");
    return std::monostate();
  });
}
