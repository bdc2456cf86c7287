#include "tutorials/Spotlight.h"

#include "buildings/IncidentSign.h"
#include "engine/Camera.h"
#include "engine/Model.h"
#include "engine/ModelView.h"
#include "engine/Screen.h"
#include "ui/AbstractPopup.h"
#include "ui/SoundController.h"
#include "widgets/WindowFrame.h"
#include "widgets/WorldButton.h"

static constexpr float width = 970;

Spotlight::Spotlight(Ref<Component> target, std::string text, float delay)
    : target(target), firstText(std::move(text)), delay(delay) {
  CoverScreen();
}

void Spotlight::OnCreate() {
  mark = Create<Widget>();
  mark->object->name = "light";
  speech = Create<Widget>();
  guide = speech->Create<ModelView>("orvo", Vec2{400, 400}, 160.0f);
  guide->SetFocus("head", 1.5f);
  // The guide looks over the upper edge of the bubble.
  guide->At({0, 0}, {4, -292}, {400, 400});
  bubble = speech->Create<Surface>(Theme::Get("panel"), Theme::Size("panel corner"));
  bubble->Shadow().Fill();
  words = bubble->Create<Text>("", 46);
  words->Wrap();
  hint = bubble->Create<Text>(TextKey{"common", "tap_to_continue"}, 36, Theme::Get("text soft"));
  hint->Bold().Align(1).At({1, 1}, {-50, -24}, {600, 46});
  hand = Create<Image>("hand");
  hand->SetSize({150, 150});
  MoveLocal(hand, {14, 24, 0}, 0.4f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  Say(firstText);
  Aim(target);
  // The guide's words and the hand stay hidden until the first frame has found their places.
  speech->Hide();
  hand->Hide();
}

void Spotlight::Aim(const Ref<Component>& next) {
  if (button) button->onClick.Remove(click);
  target = next;
  button = target ? target->Find<Button>() : Ref<Button>();
  if (button) click = button->onClick.Add(this, [this] { onTap.Raise(); });
  isReady = isResting = false;
  getReady.Stop();
  getReady = After(Clock::Real, delay, [this] { isReady = true; });
  Animate(this, 1, 0, 0.4f, [this](float part) { opening = part; }).Ease(Ease::OutCubic).On(Clock::Real);
}

void Spotlight::Rest() {
  Aim({});
  getReady.Stop();
  isResting = true;
}

void Spotlight::Say(const std::string& text, TypeOfExpression expression) {
  words->Set(text);
  words->SetSize({width - 100, 0});
  // Below the words is room for the hint to tap, where one is needed.
  const float room = target ? 0 : 50, height = std::max(150.0f, words->Wanted().y + 76) + room;
  words->At({0.5f, 0.5f}, {0, -room / 2}, {width - 100, height - room - 40});
  speech->SetSize({width, height});
  if (text.empty()) return;
  ShowExpression(expression);
  // The guide's voice varies from text to text.
  const Ref<Sound> voices[] = {SoundController::dialogue, SoundController::speech_1, SoundController::speech_2};
  SoundController::PlaySound(voices[text.size() % std::size(voices)]);
  speech->object->SetLocalScale(0.6f);
  Scale(speech, 1, 0.3f).Ease(Ease::OutBack).On(Clock::Real);
}

namespace {
struct Look {
  bool laughs;
  // Degrees: how far the brows sink towards the nose, and how far each arm is lifted. A laughing face has level brows,
  // as lifted ones look worried.
  float brows, left, right;
  // How wide the eyes are open.
  float eyes = 1;
};
}  // namespace

void Spotlight::ShowExpression(TypeOfExpression expression) {
  static constexpr Look faces[] = {{false, 0, 0, 0},          {true, 0, 0, 150, 1.1f}, {true, 0, 0, 0},
                                   {true, 0, 0, 0, 0.85f},    {false, 22, 0, 0, 0.9f}, {true, 0, 150, 150, 1.2f},
                                   {false, -24, 0, 0, 1.35f}, {false, 10, 0, 0, 0.9f}, {false, -20, 0, 0, 1.1f},
                                   {false, -20, 0, 0, 1.2f},  {false, 0, 0, 0}};
  static_assert(std::size(faces) == EnumCount(TypeOfExpression()));
  const Look& face = faces[size_t(expression)];
  guide->ShowPart("laugh", face.laughs);
  guide->ShowPart("smile", !face.laughs);
  // A smile upside down is a sad one.
  const bool isSad = !face.laughs && face.brows != 0;
  guide->MovePart("smile", {0, 0, isSad ? 180.0f : 0.0f});
  guide->MovePart("eyes", {}, {1, face.eyes, 1});
  guide->MovePart("brow_left", {0, 0, -face.brows});
  guide->MovePart("brow_right", {0, 0, face.brows});
  guide->MovePart("arm_left", {0, 0, -face.left});
  guide->MovePart("arm_right", {0, 0, face.right});
  guide->ShowPart("bag", expression >= TypeOfExpression::Help_With_Trash);
}

static Rect OnScreen(const Ref<Model>& thing) {
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Vec3& point : thing->Faces().points) {
    const Vec2 pixel = Camera::Active()->ToScreen(point);
    low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
    high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect Spotlight::Hole() const {
  const float unit = Screen::Unit(), more = opening * 500 * unit;
  if (const Ref<Widget> widget = target ? target->Find<Widget>() : Ref<Widget>())
    return widget->Area().Inset(-16 * unit - more);
  const Ref<Model> thing = target ? target->object->FindBelow<Model>() : Ref<Model>();
  if (!thing || !Camera::Active()) return {};
  const Rect area = OnScreen(thing);
  // A small thing gets a larger hole, or it would be hard to find.
  const Vec2 middle = area.Center(), size{std::max(area.width, 300 * unit), std::max(area.height, 300 * unit)};
  return Rect{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}.Inset(-16 * unit - more);
}

Rect Spotlight::Light() const {
  const Rect hole = Hole();
  const Ref<IncidentSign> sign = target ? target->object->FindAbove<IncidentSign>() : Ref<IncidentSign>();
  const Ref<Model> who = sign && sign->target ? sign->target->object->FindBelow<Model>() : Ref<Model>();
  if (!who || !Camera::Active()) return hole;
  const Rect area = OnScreen(who).Inset(-16 * Screen::Unit());
  const float left = std::min(hole.x, area.x), top = std::min(hole.y, area.y);
  return {left, top, std::max(hole.x + hole.width, area.x + area.width) - left,
          std::max(hole.y + hole.height, area.y + area.height) - top};
}

bool Spotlight::IsInSight() const {
  const Vec2 middle = Hole().Center();
  const Ref<Widget> front = Ui::At(middle);
  const bool isMet = front && (front.Get() == this || front->object->FindAbove<Button>() == button);
  return isMet && Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(middle);
}

// Everything is covered but the lit button, which takes its tap itself. While a popup is open nothing is, so that it
// can be answered.
bool Spotlight::Covers(Vec2 pixel) const {
  return !AbstractPopup::IsAnyPopupActive() && !(button && isReady && Hole().Contains(pixel));
}

void Spotlight::OnTouch(const Touch& touch) {
  if (touch.phase != Touch::Phase::Ended || !isReady || button) return;
  if (target && !Hole().Contains(touch.position)) return;
  if (Button::onAnyPress) Button::onAnyPress();
  const Ref<WorldButton> thing = target ? target->Find<WorldButton>() : Ref<WorldButton>();
  if (thing && thing->button) Guard(thing.Get(), "a tap", thing->button);
  onTap.Raise();
}

// The guide stands where the light isn't, and on the panel whose button is lit: its building stays in view.
Vec2 Spotlight::PlaceOfSpeech(const Rect& hole) const {
  const Vec2 screen = Vec2{float(Screen::Width()), float(Screen::Height())} / Screen::Unit();
  if (!target || hole.Center().y < float(Screen::Height()) * 0.55f) return {0, screen.y * 0.7f};
  const float high = screen.y * 0.24f;
  const Ref<WindowFrame> panel = target->object->FindAbove<WindowFrame>();
  if (!panel) return {0, high};
  const Rect area = panel->Area();
  const float above = area.y / Screen::Unit() - speech->Size().y - 40;
  return {area.Center().x / Screen::Unit() - screen.x / 2, std::max(high, above)};
}

void Spotlight::OnFrame() {
  const bool isOn = !isResting && !AbstractPopup::IsAnyPopupActive();
  const float wanted = !isOn ? 0 : target ? 1 : 0.35f;
  dimness = MoveTowards(dimness, wanted, Time::Frame(Clock::Real) * 4);
  const Rect hole = Hole();
  const float unit = Screen::Unit(), height = float(Screen::Height()) / unit;
  speech->At({0.5f, 0}, PlaceOfSpeech(hole), speech->Size());
  speech->SetShown(isOn && !words->Get().empty());
  hint->SetShown(isReady && !target);
  const auto turnsPage = [](const std::string& key) { return key == "Space" || key == "Return"; };
  if (isOn && isReady && !target && std::ranges::any_of(Input::Keys(), turnsPage)) onTap.Raise();
  // The hand points to a button's corner, so that its words can be read.
  const Vec2 tip = target && target->Find<Widget>() ? Vec2{0.82f, 0.72f} : Vec2{0.5f, 0.5f};
  const Vec2 place = Vec2{hole.x + tip.x * hole.width, hole.y + tip.y * hole.height} / unit - Vec2{60, 7};
  // The whole hand stays on the screen, even when it points to something at the edge.
  const Vec2 farthest = Vec2{float(Screen::Width()) / unit, height} - hand->Size() - Vec2{14, 24};
  hand->At({0, 0}, {std::min(place.x, farthest.x), std::min(place.y, farthest.y)}, hand->Size());
  hand->SetShown(isOn && isReady && target);
  if (target) {
    mark->At({0, 0}, Vec2{hole.x, hole.y} / unit, Vec2{hole.width, hole.height} / unit);
  } else {
    mark->At({0.5f, 0.3f}, {}, {200, 200});
  }
  mark->SetShown(isOn && isReady);
}

void Spotlight::Draw(Canvas& canvas) {
  if (dimness > 0) canvas.FillAround(Light(), 44 * Screen::Unit(), Theme::Get("shade").WithAlpha(dimness));
}
