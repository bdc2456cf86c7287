#pragma once

#include "engine/Component.h"

// How far the player is, and whether something that comes by itself may appear now. It outlives scenes.
class DeduzuGameState : public Component {
 public:
  void OnCreate() override;
  void OnPause(bool paused) override;

  // How many missions are done in all chapters together; -1 before there are any.
  static int MissionsDone();
  // From 1; 0 while there is no town.
  static int CurrentChapter();

  // Why no card may lie over the game now; empty when one may.
  std::string WhyNotSafe(float afterAdSeconds) const;
  // Why nothing may appear now that needs an idle player and a free screen; empty when it may. With ignorePipelineItem
  // the queue of popups needn't run.
  std::string WhyNotFree(float afterAdSeconds, bool ignorePipelineItem = false) const;

 private:
  bool fullScreenAdOnScreen = false;
  double lastAdClosed = -999, lastResume = -999;
};
