#include "engine/Camera.h"

#include "engine/Screen.h"

static std::vector<Camera*> cameras;

Ref<Camera> Camera::Active() { return cameras.empty() ? nullptr : cameras.back(); }
void Camera::OnEnable() { cameras.push_back(this); }
void Camera::OnDisable() { std::erase(cameras, this); }

View Camera::CurrentView() const {
  View view;
  view.position = Position();
  view.size = size * float(Screen::Height()) / (1920 * Screen::Unit());
  view.width = Screen::Width();
  view.height = Screen::Height();
  view.Update();
  // The view is moved by part of a pixel, so that the world lies on whole pixels: then the picture only shifts while
  // the player looks around.
  const Vec3 origin = view.ToScreen({0, 0, 0});
  view.position += view.right * ((origin.x - std::round(origin.x)) / view.scale) +
                   view.up * ((std::round(origin.y) - origin.y) / view.scale);
  return view;
}

Vec2 Camera::ToScreen(Vec3 world) const {
  const Vec3 point = CurrentView().ToScreen(world);
  return {point.x, point.y};
}

Vec3 Camera::ToGround(Vec2 pixel, float atHeight) const { return CurrentView().ToGround(pixel, atHeight); }

Vec3 Camera::Focus() const { return ToGround({Screen::Width() * 0.5f, Screen::Height() * 0.5f}); }

Vec3 Camera::StandFor(Vec3 focus) const {
  const View view = CurrentView();
  return focus - view.forward * ((Position().y - focus.y) / -view.forward.y);
}
