#pragma once

#include "engine/Component.h"
#include "engine/Record.h"

// Where to ask whether the internet is there: an address that answers quickly and with nothing.
struct ConnectivitySettings {
  std::string address;
  void Check() const;
  FIELDS(address)
};

// Holds back what needs the network until it is there; without it the player is told so and can try again. The game
// itself plays without any network, so all this only counts when content/tuning/connectivity.json names an address to
// ask.
class InternetCheckController : public Component {
 public:
  // Runs the action, one frame later at least. With checkConnectivity the address in connectivity.json must answer
  // first, otherwise any network will do.
  void ContinueIfInternetIsConnectedOrDisplayPopup(std::function<void()> action, bool checkConnectivity);
  static bool IsDeviceConnected();
  // Something waits for the network, or for the answer whether it is there.
  static bool IsAnythingHeldBack();
  // What the popup's button does.
  static void Retry();
  struct Waiting;

 private:
  struct Request {
    std::function<void()> action;
    bool checkConnectivity = false;
  };
  Routine Check(Request request, bool isRetry);
  static void DisplayPopup();
};
