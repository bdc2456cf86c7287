#pragma once

#include "platform/Answer.h"

// Who plays: an account without a name at first, which a login of a social network can be linked to. Each answer is the
// id of the player who is signed in then.
struct SignIn {
  static bool IsSignedIn() { return !PlayerId().empty(); }
  // Empty until someone signs in.
  static const std::string& PlayerId();

  // The same player as last time on this device, or a new one.
  static Answer<std::string> Anonymously();
  // The player this login belongs to; a login that belongs to nobody gets a new player.
  static Answer<std::string> WithSocial(const std::string& token);
  // Fails as AlreadyLinked when the login belongs to another player, unless forced: then it changes hands. A player
  // with another login fails as TooManyLinks.
  static Answer<std::string> LinkSocial(const std::string& token, bool force);
  static void SignOut(bool forgetPlayer);
};
