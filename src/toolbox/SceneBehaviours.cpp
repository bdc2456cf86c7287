/*
 * Moves cameras by touch, fits a widget to the safe area, watches visibility and keeps a registry
 * of scene objects by key. The camera and visibility parts work anew in each frame, while the safe
 * area is measured once, at creation. The registry is one map per game, which OnCreate fills and
 * OnDestroy empties of its object.
 */
#include "toolbox/SceneBehaviours.h"

#include "engine/Log.h"
#include "engine/PerGame.h"
#include "toolbox/ExtensionMethods.h"

void CameraTouchMovement::OnFrame() {
  const std::vector<Touch>& touches = Input::Touches();
  if (touches.size() != 1 || touches[0].phase != Touch::Phase::Moved) return;
  const Vec2 moved = touches[0].position - touches[0].start;
  // A share of the screen: 270 pixels to the right on a width of 1080 give 0.25, so at dragSpeed 2
  // the camera's x falls by 0.5 a second.
  const Vec3 part{moved.x / float(Screen::Width()), -moved.y / float(Screen::Height()), 0};
  SetPosition(Position() - part * (dragSpeed * Time::Frame()));
}

void CameraDrag::OnFrame() {
  const Touch* touch = Input::FindTouch(0);
  if (!touch || touch->phase != Touch::Phase::Moved) return;
  const Vec3 way{-touch->delta.x, touch->delta.y, 0};
  SetPosition(object->World().Point(way * (dragSpeed * Time::Frame())));
}

void SafeArea::OnCreate() {
  const Rect safe = Screen::SafeArea();
  const float unit = Screen::Unit();
  Fill(safe.x / unit, safe.y / unit, (float(Screen::Width()) - safe.Right()) / unit,
       (float(Screen::Height()) - safe.Bottom()) / unit);
}

// Whether any of it is on the screen.
static bool Sees(const Camera& camera, const Box& box) {
  Vec2 least = camera.ToScreen(box.min), most = least;
  // Corner 0 is box.min, taken above. The three bits choose max or min for x, y and z: corner 5
  // has max x, min y and max z.
  for (int corner = 1; corner < 8; ++corner) {
    const Vec2 point = camera.ToScreen(
        {corner & 1 ? box.max.x : box.min.x, corner & 2 ? box.max.y : box.min.y, corner & 4 ? box.max.z : box.min.z});
    least = {std::min(least.x, point.x), std::min(least.y, point.y)};
    most = {std::max(most.x, point.x), std::max(most.y, point.y)};
  }
  return most.x >= 0 && most.y >= 0 && least.x < float(Screen::Width()) && least.y < float(Screen::Height());
}

void VisibilityState::OnFrame() {
  const Ref<Camera> camera = Camera::Active();
  const bool isSeen = camera && Sees(*camera, ExtensionMethods::GetRendererBounds(*object));
  // exchange stores the new state and returns the old one, so an event comes only on a change. As
  // isVisible starts true, a thing unseen in its first frame raises onInVisible.
  if (std::exchange(isVisible, isSeen) != isSeen) (isSeen ? onVisible : onInVisible).Raise();
}

static PerGame<std::map<std::string, Ref<Object>>> mapping;
std::map<std::string, Ref<Object>>& UniqueGameObject::Mapping() { return mapping; }

void UniqueGameObject::OnCreate() { Add(key, object); }

void UniqueGameObject::Add(const std::string& key, const Ref<Object>& thing) {
  Ref<Object>& place = (*mapping)[key];
  if (place) throw std::invalid_argument("a second " + key);
  place = thing;
}

void UniqueGameObject::Remove(const Ref<Object>& thing) {
  std::erase_if(*mapping, [&](const auto& entry) { return entry.second.Id() == thing.Id(); });
}

Ref<Object> UniqueGameObject::Get(const std::string& key) {
  const auto found = mapping->find(key);
  if (found != mapping->end() && found->second) return found->second;
  LogError("UniqueGameObject: there is no {}", key);
  return {};
}
