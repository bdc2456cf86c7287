#include "tutorials/Spotlight.h"

#include "engine/Camera.h"
#include "engine/ModelView.h"
#include "engine/Screen.h"

Spotlight::Spotlight(Ref<Component> target, std::string text, float delay)
    : target(target), firstText(std::move(text)), delay(delay) {
  CoverScreen();
}

void Spotlight::OnCreate() {
  bubble = Create<Surface>(Theme::Get("panel"), Theme::Size("panel corner"));
  bubble->Shadow();
  bubble->Create<ModelView>("person", Vec2{250, 250}, 155.0f)->At({0, 1}, {10, -14}, {250, 250});
  words = bubble->Create<Text>("", 42);
  words->Wrap();
  hint = Create<Text>(TextKey{"common", "tap_to_continue"}, 38, Theme::Get("text light"));
  hint->Bold().Align(0.5f);
  hand = Create<Image>("hand");
  hand->SetSize({150, 150});
  MoveLocal(hand, {14, 24, 0}, 0.4f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  Say(firstText);
  Aim(target);
}

void Spotlight::Aim(const Ref<Component>& next, Vec2 size) {
  if (button) button->onClick.Remove(click);
  target = next;
  worldSize = size;
  button = target ? target->Find<Button>() : Ref<Button>();
  if (button) click = button->onClick.Add(this, [this] { onTap.Raise(); });
  isReady = false;
  After(Clock::Real, delay, [this] { isReady = true; });
  Animate(this, 1, 0, 0.4f, [this](float part) { opening = part; }).Ease(Ease::OutCubic).On(Clock::Real);
}

void Spotlight::Say(const std::string& text) {
  words->Set(text);
  words->SetSize({650, 0});
  const float height = std::max(200.0f, words->Wanted().y + 70);
  words->At({0, 0.5f}, {276, 0}, {650, height - 40});
  bubble->SetSize({970, height});
  bubble->SetShown(!text.empty());
}

Rect Spotlight::Hole() const {
  const float unit = Screen::Unit(), more = opening * 500 * unit;
  if (const Ref<Widget> widget = target ? target->Find<Widget>() : Ref<Widget>())
    return widget->Area().Inset(-16 * unit - more);
  if (!target || !Camera::Active()) return {};
  const Vec2 middle = Camera::Active()->ToScreen(target->Position()), size = worldSize * unit;
  // Buildings stand up from where they are.
  return Rect{middle.x - size.x / 2, middle.y - size.y * 0.62f, size.x, size.y}.Inset(-more);
}

// A lit button is touched itself.
bool Spotlight::Covers(Vec2 pixel) const { return !(button && isReady && Hole().Contains(pixel)); }

void Spotlight::OnTouch(const Touch& touch) {
  if (touch.phase != Touch::Phase::Ended || !isReady || button) return;
  if (target && !Hole().Contains(touch.position)) return;
  if (Button::onAnyPress) Button::onAnyPress();
  onTap.Raise();
}

void Spotlight::OnFrame() {
  const Rect hole = Hole();
  const float unit = Screen::Unit(), height = float(Screen::Height()) / unit;
  // The guide stands where the light isn't.
  const bool isLow = target && hole.Center().y > float(Screen::Height()) / 2;
  bubble->At({0.5f, 0}, {0, isLow ? height * 0.2f : height * 0.62f}, bubble->Size());
  hint->At({0.5f, 0}, {0, height * 0.62f + bubble->Size().y + 30}, {900, 60});
  hand->At({0, 0}, Vec2{hole.Center().x, hole.Center().y} / unit, hand->Size());
  hint->SetShown(isReady && !target);
  hand->SetShown(isReady && target);
}

void Spotlight::Draw(Canvas& canvas) { canvas.FillAround(Hole(), 44 * Screen::Unit(), Theme::Get("shade")); }
