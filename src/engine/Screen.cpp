#include "engine/Screen.h"

#include "engine/Camera.h"
#include "engine/Parallel.h"
#include "engine/Stage.h"
#include "engine/Strokes.h"
#include "engine/Widget.h"
#include "engine/World.h"

static struct {
  int width = 1080, height = 1920;
  std::array<float, 4> insets{};
  Picture picture;
  Strokes flatThings;
  Tiles unseen;
} screen;

bool Screen::showsTown = true;

int Screen::Width() { return screen.width; }
int Screen::Height() { return screen.height; }

void Screen::Resize(int width, int height) {
  screen.width = std::max(160, width);
  screen.height = std::max(160, height);
}

float Screen::Unit() { return std::min(float(screen.width) / 1080, float(screen.height) / 1920); }

bool Screen::Shows(Vec3 place) {
  const Ref<Camera> camera = Camera::Active();
  return camera && Rect{0, 0, float(screen.width), float(screen.height)}.Contains(camera->ToScreen(place));
}

Rect Screen::SafeArea() {
  const auto& [left, top, right, bottom] = screen.insets;
  return {left, top, float(screen.width) - left - right, float(screen.height) - top - bottom};
}

void Screen::SetSafeInsets(float left, float top, float right, float bottom) {
  screen.insets = {left, top, right, bottom};
}

const Picture& Screen::Draw() {
  lastDrawn = Time::FrameNumber();
  Tiles changed;
  changed.Reset(screen.width, screen.height);
  if (screen.picture.width != screen.width || screen.picture.height != screen.height) {
    screen.picture = Picture(screen.width, screen.height);
    screen.unseen = changed;
    changed.MarkAll();
  }
  // What moves in town comes first, as signs hang on it. The signs, bars and panels come next: they tell which part of
  // the town they cover, so that it needn't be drawn.
  if (Camera::Active() && showsTown) Stage::Get().Seen();
  screen.flatThings.Begin(screen.width, screen.height);
  Canvas canvas(screen.picture, screen.flatThings);
  Ui::Draw(canvas);
  screen.flatThings.MarkChanges(changed);
  const Picture& world = World::Draw(changed);
  const auto draw = [&](const Rect& area) {
    for (int y = int(area.y); y < int(area.Bottom()); ++y)
      std::copy_n(world.Row(y) + int(area.x), int(area.width), screen.picture.Row(y) + int(area.x));
    screen.flatThings.Draw(screen.picture, area);
  };
  if (changed.IsLittle()) {
    for (const Rect& area : changed.Areas()) draw(area);
  } else {
    constexpr int strips = 16;
    ParallelFor(strips, [&](int strip) {
      const float height = float(screen.height) / strips;
      const float from = std::round(float(strip) * height), to = std::round(float(strip + 1) * height);
      for (const Rect& area : changed.Areas()) {
        const Rect part = area.Intersect({0, from, float(screen.width), to - from});
        if (part.height > 0) draw(part);
      }
    });
  }
  screen.unseen.Mark(changed);
  return screen.picture;
}

std::vector<Rect> Screen::TakeChanges() {
  const std::vector<Rect> areas = screen.unseen.Areas();
  screen.unseen.Reset(screen.width, screen.height);
  return areas;
}

bool Screen::Save(const std::filesystem::path& path) {
  Ui::Layout();
  World::CatchUp();
  return Draw().Save(path);
}
