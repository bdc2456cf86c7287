#include "ui/UI_TapAndHold.h"

#include "save/StoredValue.h"

static Ref<UI_TapAndHold> current;
static const StoredFlag knowsHolding{"global", "TapAndHoldeTipeComplete"};

void UI_TapAndHold::OnCreate() {
  const Ref<Button> button = Find<Button>();
  button->onDown.Add(this, [this] {
    isPressed = true;
    held = sinceLast = 0;
    repeats = 0;
  });
  button->onUp.Add(this, [this] {
    const bool isTap = isPressed && repeats == 0;
    StopTapAndHoldLoop();
    if (isTap) OnTapAndHold.Raise();
  });
  button->onExit.Add(this, &UI_TapAndHold::StopTapAndHoldLoop);
}

void UI_TapAndHold::OnFrame() {
  if (!isPressed) return;
  held += Time::Frame(Clock::Real);
  sinceLast += Time::Frame(Clock::Real);
  const float pause = repeats < 4 ? 0.1f : repeats < 12 ? 0.05f : 0.025f;
  if (held <= 0.5f || sinceLast <= pause) return;
  if (repeats++ == 0) knowsHolding = true;
  sinceLast = 0;
  current = this;
  OnTapAndHold.Raise();
}

void UI_TapAndHold::StopTapAndHoldLoop() {
  if (!std::exchange(isPressed, false)) return;
  OnTapAndHoldEnd.Raise();
}

void UI_TapAndHold::StopCurrentRunningTapAndHold() {
  if (current) current->StopTapAndHoldLoop();
}
