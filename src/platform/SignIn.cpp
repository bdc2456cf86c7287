#include "platform/SignIn.h"

#include "engine/PerGame.h"
#include "engine/Preferences.h"
#include "engine/Record.h"
#include "platform/Device.h"
#include "platform/OnlineServices.h"

static PerGame<std::string> playerId;
static constexpr const char* lastPlayer = "last_player_id";

// Which player each social login belongs to.
struct Links {
  std::map<std::string, std::string> players;
  FIELDS(players)
};

static Links LoadLinks() {
  Links links;
  const Path file = OnlineServices::Folder() / "links.json";
  const std::optional<std::string> text = ReadFile(file);
  if (text && !FromJsonText(links, *text, file.string())) {
    throw ServiceFailure(ServiceFailure::Kind::Refused, "the accounts can't be read");
  }
  return links;
}

static void Save(const Links& links) {
  const Path folder = OnlineServices::Folder();
  if (!CreateFolder(folder) || !ReplaceFile(folder / "links.json", ToJsonText(links, {2}))) {
    throw ServiceFailure(ServiceFailure::Kind::Refused, "the accounts can't be written");
  }
}

static std::string Enter(const std::string& player) {
  playerId = player;
  Preferences::Get().Set(lastPlayer, boost::json::string(player));
  Preferences::Get().Flush();
  return player;
}

const std::string& SignIn::PlayerId() { return playerId; }

Answer<std::string> SignIn::Anonymously() {
  return OnlineServices::Ask([] {
    const std::string last = Preferences::Get().GetText(lastPlayer);
    return Enter(last.empty() ? Device::NewId() : last);
  });
}

Answer<std::string> SignIn::WithSocial(const std::string& token) {
  return OnlineServices::Ask([&] {
    Links links = LoadLinks();
    const auto [link, isNew] = links.players.try_emplace(token, Device::NewId());
    if (isNew) Save(links);
    return Enter(link->second);
  });
}

Answer<std::string> SignIn::LinkSocial(const std::string& token, bool force) {
  return OnlineServices::Ask([&] {
    if (!IsSignedIn()) throw ServiceFailure(ServiceFailure::Kind::Refused, "nobody is signed in");
    Links links = LoadLinks();
    for (const auto& [login, player] : links.players) {
      if (login == token && player != PlayerId() && !force) {
        throw ServiceFailure(ServiceFailure::Kind::AlreadyLinked, "the login belongs to another player");
      }
      if (login != token && player == PlayerId()) {
        throw ServiceFailure(ServiceFailure::Kind::TooManyLinks, "the player has another login already");
      }
    }
    links.players[token] = PlayerId();
    Save(links);
    return PlayerId();
  });
}

void SignIn::SignOut(bool forgetPlayer) {
  playerId = std::string();
  if (!forgetPlayer) return;
  Preferences::Get().Delete(lastPlayer);
  Preferences::Get().Flush();
}
