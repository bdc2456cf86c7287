#pragma once

#include "engine/Canvas.h"
#include "engine/Input.h"
#include "engine/Widget.h"
#include "widgets/SmallBehaviours.h"

namespace Offers {

// More that could dress the windows and badges of offers. Speeds are per second.

// As large as its one child wants to be, within limits.
struct ContentSizeFitterEx : Widget {
  explicit ContentSizeFitterEx(Vec2 sizeMin = {0, 0}, Vec2 sizeMax = {1920, 1080})
      : sizeMin(sizeMin), sizeMax(sizeMax) {}
  void Measure() override {
    const std::vector<Ref<Widget>> content = WidgetsBelow();
    if (content.empty()) return;
    const Vec2 wanted = content.front()->Wanted();
    SetSize({std::clamp(wanted.x, sizeMin.x, sizeMax.x), std::clamp(wanted.y, sizeMin.y, sizeMax.y)});
  }
  const Vec2 sizeMin, sizeMax;
};

// Each child has its own place; those beyond the places stay where they are.
struct CoordLayout : Widget {
  explicit CoordLayout(std::vector<Vec2> positions) : positions(std::move(positions)) {}
  void Arrange() override {
    const std::vector<Ref<Widget>> parts = WidgetsBelow();
    for (size_t i = 0; i < std::min(parts.size(), positions.size()); ++i)
      parts[i]->PlaceAt({positions[i].x, positions[i].y, parts[i]->Size().x, parts[i]->Size().y});
  }
  const std::vector<Vec2> positions;
};

// A dotted line from here to something else, wherever that goes.
struct CustomLine : Widget {
  CustomLine(const Ref<Widget>& target, Color color) : target(target), color(color) {}
  void Draw(Canvas& canvas) override {
    if (!target) return;
    const Vec2 from = Area().Center(), way = target->Area().Center() - from;
    const int dots = int(way.Length() / (22 * Zoom()));
    for (int i = 0; i <= dots; ++i)
      canvas.FillCircle(from + way * (float(i) / float(std::max(1, dots))), 5 * Zoom(), color);
  }
  const Ref<Widget> target;
  const Color color;
};

// Rises up to a line and begins again at another.
struct FloatingPepeatingEffect : Component {
  FloatingPepeatingEffect(float speed, float topLine, float bottomLine)
      : speed(speed), topLine(topLine), bottomLine(bottomLine) {}
  void OnFrame() override {
    Vec3 at = object->LocalPosition();
    // Up is the smaller number on the screen.
    at.y -= speed * Time::Frame(Clock::Real);
    if (at.y < topLine) at.y = bottomLine;
    object->SetLocalPosition(at);
  }
  const float speed, topLine, bottomLine;
};

// A tap opens its bubble, the next touch anywhere closes it.
struct InfoButton : Component {
  InfoButton(const Ref<Button>& button, const Ref<Widget>& bubble) : button(button), bubble(bubble) {}
  void OnCreate() override {
    bubble->object->SetLocalScale(0);
    button->onClick.Add(this, [this] { Turn(true); });
  }
  void OnFrame() override {
    const auto begins = [](const Touch& touch) { return touch.phase == Touch::Phase::Began; };
    if (isActive && std::ranges::any_of(Input::Touches(), begins)) Turn(false);
  }

 private:
  void Turn(bool open) {
    if (std::exchange(isActive, open) == open) return;
    StopTweens(bubble);
    Scale(bubble, open ? 1.0f : 0.0f, 0.3f).Ease(open ? Ease::OutBack : Ease::InBack).On(Clock::Real);
  }
  const Ref<Button> button;
  const Ref<Widget> bubble;
  bool isActive = false;
};

// How a card leaves its list: it shrinks, and the others close the gap.
struct ScaleDownAnimation : Component {
  void OnDestroyAnimation() {
    const Ref<Widget> card = Find<Widget>();
    Animate(card, 1, 0, 0.3f,
            [card, full = card->Size()](float part) {
              card->object->SetLocalScale(part);
              card->SetSize(full * part);
            })
        .On(Clock::Real)
        .Then([card] { card->Destroy(); });
  }
};

// The cards of a list pop up one after the other; one that is used up shrinks away.
struct RollingAnimation : Component {
  void OnCreate() override {
    float delay = 0;
    for (const Object* child : object->Children()) {
      const Ref<Widget> card = Widget::Of(*child);
      card->object->SetLocalScale(0);
      Scale(card, 1, 0.3f).Ease(Ease::OutBack).On(Clock::Real).Delay(delay);
      delay += 0.15f;
    }
  }
  void Remove(const Ref<Widget>& card) { card->Add<ScaleDownAnimation>()->OnDestroyAnimation(); }
};

// The parts of a window grow one after the other as it opens, and shrink the other way round before it closes.
struct AnimatedOfferWindowView : Component {
  AnimatedOfferWindowView(std::vector<Ref<Widget>> toAnimate, float duration)
      : toAnimate(std::move(toAnimate)), duration(duration) {}
  void OnCreate() override { Show(); }
  void OnOpen() { direction = 1; }
  void OnClose() { direction = -1; }
  void OnFrame() override {
    if (direction == 0) return;
    const float end = duration * float(toAnimate.size());
    passed = std::clamp(passed + direction * Time::Frame(Clock::Real), 0.0f, end);
    Show();
    if (direction < 0 && passed == 0) direction = 0, onCloseAnimationFinished.Raise();
  }
  Event<> onCloseAnimationFinished;

 private:
  void Show() {
    for (size_t i = 0; i < toAnimate.size(); ++i)
      toAnimate[i]->object->SetLocalScale(Apply(Ease::OutBack, Clamp01(passed / duration - float(i))));
  }
  const std::vector<Ref<Widget>> toAnimate;
  const float duration;
  float direction = 0, passed = 0;
};

// Shows one pack of things after the other.
struct MultiObjectSwitcher : Component {
  using Pack = std::vector<Ref<Component>>;
  MultiObjectSwitcher(std::vector<Pack> packs, float interval) : packs(std::move(packs)), interval(interval) {}
  void OnEnable() override { Start(Switch()); }

 private:
  Routine Switch() {
    while (!packs.empty()) {
      for (size_t i = 0; i < packs.size(); ++i) {
        for (const Ref<Component>& thing : packs[i]) thing->SetShown(i == index);
      }
      index = (index + 1) % packs.size();
      co_await RealSeconds(interval);
    }
  }
  const std::vector<Pack> packs;
  const float interval;
  size_t index = 0;
};

// The second pack first, then they take turns.
struct ObjectSwitcher : MultiObjectSwitcher {
  ObjectSwitcher(const Pack& first, const Pack& second, float interval)
      : MultiObjectSwitcher({second, first}, interval) {}
};

// Jumps when it's touched, falls, and stays within its parent.
struct OfferInteractableBall : Image {
  OfferInteractableBall(std::string icon, Vec2 least, Vec2 most, bool addForceOnEnable)
      : Image(std::move(icon)), least(least), most(most), addForceOnEnable(addForceOnEnable) {}
  void OnEnable() override {
    if (addForceOnEnable) Push();
  }
  bool TakesTouch() const override { return true; }
  void OnTouch(const Touch& touch) override {
    if (touch.phase == Touch::Phase::Began) Push();
  }
  void OnFrame() override {
    constexpr float gravity = 1800, bounce = -0.6f;
    const float seconds = std::min(0.05f, Time::Frame(Clock::Real));
    const Ref<Widget> room = Widget::Of(*object->Parent());
    speed.y += gravity * seconds;
    Vec3 at = object->LocalPosition() + Vec3{speed.x, speed.y, 0} * seconds;
    const Vec2 reach = (room->Size() - size) * 0.5f;
    if (std::abs(at.x) > reach.x) speed.x *= bounce;
    if (std::abs(at.y) > reach.y) speed = {speed.x * 0.9f, speed.y * bounce};
    object->SetLocalPosition({std::clamp(at.x, -reach.x, reach.x), std::clamp(at.y, -reach.y, reach.y), 0});
  }

 private:
  void Push() {
    Random& random = Engine::Get().random;
    speed = {speed.x + random.Float(least.x, most.x), speed.y + random.Float(least.y, most.y)};
  }
  const Vec2 least, most;
  const bool addForceOnEnable;
  Vec2 speed;
};

// Turned by chance, like something that was dropped.
struct RandomRotation : Component {
  void OnCreate() override {
    object->SetLocalTurn({object->LocalTurn().x, object->LocalTurn().y, Engine::Get().random.Float(0, 360)});
  }
};

// Shows one of several pictures, drawn by chance.
struct RandomSprite : Component {
  explicit RandomSprite(std::vector<std::string> sprites) : sprites(std::move(sprites)) {}
  void OnCreate() override { Find<Image>()->SetIcon(Engine::Get().random.Pick(sprites)); }
  const std::vector<std::string> sprites;
};

// A plus between two groups, while there is something in both.
struct RewardPlusView : Component {
  RewardPlusView(const Ref<Component>& top, const Ref<Component>& bottom) : top(top), bottom(bottom) {}
  void OnFrame() override {
    object->SetLocalScale(top->IsShown() && bottom->IsShown() ? 1 : 0);
    for (const Ref<Component>& group : {top, bottom}) group->SetShown(!group->object->Children().empty());
  }
  const Ref<Component> top, bottom;
};

struct RotatingEffect : ConstantRotation {
  using ConstantRotation::ConstantRotation;
};

// The truck that brings the starter pack drives in and blinks until it's there.
struct StarterPackTruckAnimation : Component {
  StarterPackTruckAnimation(const Ref<Component>& truck, Vec3 start, float duration, const Ref<Component>& blink,
                            float delay = 1)
      : truck(truck), start(start), duration(duration), delay(delay), blink(blink) {}
  void OnEnable() override {
    const Vec3 goal = truck->object->LocalPosition();
    truck->object->SetLocalPosition(start);
    blink->Show();
    MoveLocal(truck, goal, duration).Ease(Ease::InOutSine).On(Clock::Real).Delay(delay).Then([blink = blink] {
      blink->Hide();
    });
  }
  const Ref<Component> truck;
  const Vec3 start;
  const float duration, delay;
  const Ref<Component> blink;
};

}  // namespace Offers
