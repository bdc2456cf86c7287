#include "platform/SignIn.h"

#include "engine/Digest.h"
#include "engine/PerGame.h"
#include "engine/Preferences.h"
#include "platform/Device.h"
#include "platform/OnlineServices.h"

static PerGame<std::string> playerId;
static constexpr const char* lastPlayer = "last_player_id";

// Each social login has a file of its own, named by its digest, which says whose it is: so two machines that write at
// once don't undo each other's.
static Path LinksFolder() { return OnlineServices::Folder() / "links"; }
static Path LinkOf(const std::string& token) { return LinksFolder() / (Sha256(token) + ".txt"); }

// The player to whom a login belongs; empty for none. A file that names no player is broken, or none of ours.
static std::string OwnerOf(const Path& link) {
  const std::optional<std::string> player = ReadFile(link);
  if (player) return IsPlainFileName(*player) ? *player : "";
  if (!std::filesystem::exists(link)) return "";
  throw ServiceFailure(ServiceFailure::Kind::Refused, "the accounts can't be read");
}

// Gives a login to its first player. Returns to whom it belongs then, as another machine may have been faster.
static std::string GiveFirst(const Path& link, const std::string& player) {
  std::filesystem::exists(link) ? OnlineServices::Write(link, player) : OnlineServices::WriteFirst(link, player);
  const std::string owner = OwnerOf(link);
  if (owner.empty()) throw ServiceFailure(ServiceFailure::Kind::Refused, "the accounts can't be written");
  return owner;
}

static bool HasAnotherLogin(const std::string& player, const Path& than) {
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(LinksFolder(), ignored)) {
    if (entry.path() != than && entry.path().extension() == ".txt" && OwnerOf(entry.path()) == player) return true;
  }
  return false;
}

static std::string Enter(const std::string& player) {
  playerId = player;
  if (Preferences::Get().GetText(lastPlayer) != player) {
    Preferences::Get().Set(lastPlayer, boost::json::string(player));
    Preferences::Get().Flush();
  }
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
    const std::string owner = OwnerOf(LinkOf(token));
    return Enter(owner.empty() ? GiveFirst(LinkOf(token), Device::NewId()) : owner);
  });
}

Answer<std::string> SignIn::LinkSocial(const std::string& token, bool force) {
  return OnlineServices::Ask([&] {
    using Kind = ServiceFailure::Kind;
    if (!IsSignedIn()) throw ServiceFailure(Kind::Refused, "nobody is signed in");
    const Path link = LinkOf(token);
    std::string owner = OwnerOf(link);
    const bool isFree = owner.empty() || (force && owner != PlayerId());
    if (isFree && HasAnotherLogin(PlayerId(), link))
      throw ServiceFailure(Kind::TooManyLinks, "the player has another login already");
    if (owner.empty()) owner = GiveFirst(link, PlayerId());
    if (force && owner != PlayerId() && OnlineServices::Write(link, PlayerId())) owner = PlayerId();
    if (owner != PlayerId()) throw ServiceFailure(Kind::AlreadyLinked, "the login belongs to another player");
    return owner;
  });
}

void SignIn::SignOut(bool forgetPlayer) {
  playerId = std::string();
  if (!forgetPlayer) return;
  Preferences::Get().Delete(lastPlayer);
  Preferences::Get().Flush();
}
