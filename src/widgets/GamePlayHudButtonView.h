#pragma once

#include "engine/Enum.h"
#include "engine/Widget.h"

ENUM(GamePlayHudButtonStatus, None, TopRightCircleProgressbar, AlertIcon, ButtonWithProgressbar, GreenTick)

// What a button of the bars tells without being opened: that something waits behind it, the seconds until then, how far
// it is, or that it's done.
//   button->Create<GamePlayHudButtonView>("gift")->UpdateCurrentState(GamePlayHudButtonStatus::AlertIcon);
class GamePlayHudButtonView : public Widget {
 public:
  explicit GamePlayHudButtonView(std::string alertIcon = "bell", std::string tickIcon = "check");
  void OnCreate() override;
  void OnEnable() override { UpdateState(currentStatus); }

  // Shows a state for now. The next time that the button appears, it shows its current state again.
  void UpdateState(GamePlayHudButtonStatus status);
  void UpdateCurrentState(GamePlayHudButtonStatus status);
  void UpdateTimer(float seconds);
  void UpdateCircleProgress(float progress) { circleProgressImage->Set(progress); }

 private:
  Ref<Surface> AddMark(const char* color, const std::string& icon);

  const std::string alertIcon, tickIcon;
  GamePlayHudButtonStatus currentStatus = GamePlayHudButtonStatus::None;
  Ref<Surface> alertImage, greenTickView, timerTextUI;
  Ref<Text> timerTextView;
  long shownSeconds = -1;
  Ref<Gauge> circleProgressImage;
};
