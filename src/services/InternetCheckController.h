#pragma once

#include "engine/Component.h"

// Holds back what needs the network until it is there. This game plays without, so it only makes room for one frame.
class InternetCheckController : public Component {
 public:
  void ContinueIfInternetIsConnectedOrDisplayPopup(std::function<void()> action, bool /*checkConnectivity*/) {
    Start(Continue(std::move(action)));
  }

 private:
  Routine Continue(std::function<void()> action) {
    co_await NextFrame();
    action();
  }
};
