#pragma once

#include "engine/Widget.h"

// After every five minutes of play a cup of coffee slides in and announces an advert, where there is one to be had just
// then. Its cross leads to the offer to play without any.
class CoffeeBreak : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;
  // Does nothing when a break has begun already, or when there is no advert for it.
  void StartCoffeeBreak();
  // The cup leaves at once, and the play time begins anew.
  void ResetCoffeeBreak();
  bool IsBreakActive() const { return isBreakActive; }

 private:
  void Init();
  static void SaveAdData();
  Routine Announce();
  void EndCoffeeBreak();
  void Slide(float to, Ease ease);

  bool isBreakActive = false, isTrackingGameplayTime = false;
  // Seconds of play since the last break.
  double gameplayTimeElapsed = 0;
  RoutineHandle announcement;
  Ref<Surface> CoffeeObject;
  Ref<Text> CoffeBrakeTimer, AdBreakTitle;
  Ref<Gauge> fillBar;
  Ref<Button> closeButton;
};
