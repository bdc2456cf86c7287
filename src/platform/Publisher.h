#pragma once

#include "engine/Event.h"

// The door to the publisher's services: adverts, purchases and remote values work once it is open.
class Publisher {
 public:
  static Publisher& Get();

  // onReady follows in a later frame, once.
  void Initialize();
  bool IsReady() const { return isReady; }
  Event<> onReady;

  // A moment of play, for the publisher's own analytics.
  static void Send(const std::string& name, boost::json::object details);
  // The player's id for the publisher, and the date of the first start.
  static std::string UserId();
  static std::string InstallDate();
  // Shows what is stored about the player and why.
  static void ShowPrivacy();

 private:
  bool wasStarted = false, isReady = false;
};
