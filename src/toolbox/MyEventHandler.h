#pragma once

#include "engine/Service.h"

// Calls that many need, made once for all: each frame, and each second of game time.
class MyEventHandler : public Service<MyEventHandler> {
 public:
  Event<> OnUpdateCalled, Every_1_Second_Action;

  void OnCreate() override {
    Every(Clock::Game, 1, 1, [this] { Every_1_Second_Action.Raise(); });
  }
  void OnFrame() override { OnUpdateCalled.Raise(); }
};
