#include "widgets/GamePlayHudButtonView.h"

#include "engine/Texts.h"

using Status = GamePlayHudButtonStatus;

GamePlayHudButtonView::GamePlayHudButtonView(std::string alertIcon, std::string tickIcon)
    : alertIcon(std::move(alertIcon)), tickIcon(std::move(tickIcon)) {
  IgnoreLayout().At({0.5f, 0}, {48, -18}, {76, 76});
}

Ref<Surface> GamePlayHudButtonView::AddMark(const char* color, const std::string& icon) {
  const Ref<Surface> spot = Create<Surface>(Theme::Get(color), 33);
  spot->Border(5, Theme::Get("panel")).At({0.5f, 0.5f}, {}, {66, 66});
  spot->Create<Image>(icon)->Fill(12, 12, 12, 12);
  MoveLocal(spot, {0, -8, 0}, 0.45f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  return spot;
}

void GamePlayHudButtonView::OnCreate() {
  alertImage = AddMark("red", alertIcon);
  greenTickView = AddMark("green", tickIcon);
  timerTextUI = Create<Surface>(Theme::Get("panel"), 17);
  // At the lower edge of the button, clear of its name.
  timerTextUI->Shadow(8).At({0.5f, 0.5f}, {-48, 76}, {98, 34});
  timerTextView = timerTextUI->Create<Text>("", 28);
  timerTextView->Bold().Align(0.5f).Fill();
  circleProgressImage = Create<Gauge>(Theme::Get("fill"), Gauge::Shape::Ring);
  circleProgressImage->Fill(4, 4, 4, 4);
  UpdateState(currentStatus);
}

void GamePlayHudButtonView::UpdateState(Status status) {
  if (!alertImage) return;
  alertImage->SetShown(status == Status::AlertIcon);
  greenTickView->SetShown(status == Status::GreenTick);
  timerTextUI->SetShown(status == Status::TopRightCircleProgressbar);
  circleProgressImage->SetShown(status == Status::ButtonWithProgressbar);
}

void GamePlayHudButtonView::UpdateCurrentState(Status status) {
  if (std::exchange(currentStatus, status) != status) UpdateState(status);
}

void GamePlayHudButtonView::UpdateTimer(float seconds) {
  const long shown = std::lrint(seconds);
  if (std::exchange(shownSeconds, shown) != shown) timerTextView->Set(Tr("common", "seconds", int(shown)));
}
