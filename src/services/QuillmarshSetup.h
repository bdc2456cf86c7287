#pragma once

#include "engine/Component.h"

// Starts what the publisher brings along: the play-time tracker, purchases, adverts. It lives in the loading scene.
class QuillmarshSetup : public Component {
 public:
  void OnCreate() override;
  void OnFirstFrame() override { onQuillmarshZorrimReady.Raise(); }
  Event<> onQuillmarshZorrimReady;

  // A good moment for an advert, by its name. Tutorials and the five seconds after them are none.
  static void DisplayInterstitial(const std::string& placement);
  static void DisplayInterstitialOnUpgradeClose() { DisplayInterstitial("ExitUpgrade"); }
  static bool IsTutorialBlockingInterstitial();
};
