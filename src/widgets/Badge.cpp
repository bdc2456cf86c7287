#include "widgets/Badge.h"

Badge::Badge() : Surface(Theme::Get("panel"), 27) { IgnoreLayout().At({0.5f, 0}, {52, -12}, {54, 54}); }

void Badge::OnCreate() {
  Create<Surface>(Theme::Get("red"), 22)->Fill(5, 5, 5, 5);
  number = Create<Text>("", 30, Theme::Get("text light"));
  number->Bold().Align(0.5f).Fill(6, 0, 6, 0);
  Hide();
}

void Badge::Set(int count) {
  SetShown(count > 0);
  const std::string text = count > 99 ? "99" : std::to_string(count);
  if (text == number->Get()) return;
  number->Set(text);
  StopTweens(this);
  object->SetLocalScale({1.4f, 1.4f, 1});
  Scale(this, 1, 0.3f).Ease(Ease::OutBack).On(Clock::Real);
}
