#pragma once

#include "engine/Component.h"

// Starts the publisher's services and what hangs on them: purchases, adverts, the play-time tracker. It lives in the
// loading scene.
class QuillmarshSetup : public Component {
 public:
  void OnCreate() override;
  Event<> onQuillmarshZorrimReady;

  // A good moment for an advert, by its name. Tutorials and the five seconds after them are none.
  static void DisplayInterstitial(const std::string& placement);
  static void DisplayInterstitialOnUpgradeClose() { DisplayInterstitial("ExitUpgrade"); }
  static bool IsTutorialBlockingInterstitial();

 private:
  static void OnQuillmarshZorrimReady();
};
