#include "engine/ModelView.h"

#include "engine/Screen.h"

// What stands around a house would only make its picture smaller.
static constexpr std::string_view surroundings = "yard";

ModelView::ModelView(std::string name, Vec2 wanted, float turn) : model(&SolidModel::Find(name)), turn(turn) {
  size = wanted;
  ShowPart(surroundings, false);
}

void ModelView::SetModel(const std::string& name) {
  if (name == model->name) return;
  model = &SolidModel::Find(name);
  look.paints.clear();
  look.parts.clear();
  focus = 0;
  drawnPixels = 0;
  ShowPart(surroundings, false);
}

void ModelView::SetPaint(std::string_view paint, Color color) {
  look.paints.resize(model->paints.size());
  for (size_t i = 0; i < model->paints.size(); ++i) {
    if (model->paints[i].name == paint) look.paints[i] = color;
  }
  drawnPixels = 0;
}

void ModelView::SetFocus(std::string_view part, float wantedRoom) {
  focus = std::max(0, model->FindPart(part));
  room = wantedRoom;
  drawnPixels = 0;
}

ModelLook::PartLook& ModelView::LookOf(std::string_view part) {
  look.parts.resize(model->parts.size());
  drawnPixels = 0;
  return look.parts.at(size_t(model->FindPart(part)));
}

void ModelView::ShowPart(std::string_view part, bool shown) {
  if (model->FindPart(part) > 0) LookOf(part).isShown = shown;
}
void ModelView::MovePart(std::string_view part, Vec3 turn, Vec3 scale) {
  LookOf(part).turn = turn;
  LookOf(part).scale = scale;
}

void ModelView::SetLocked(bool locked) {
  const Color tint = locked ? Theme::Get("grey") : Color{255, 255, 255, 0};
  if (std::exchange(look.tint, tint) != tint) drawnPixels = 0;
}

void ModelView::Draw(Canvas& canvas) {
  const int pixels = std::max(1, int(std::lround(std::min(size.x, size.y) * Screen::Unit())));
  if (pixels != drawnPixels) Render(pixels);
  const float side = std::min(Area().width, Area().height);
  const Vec2 center = Area().Center();
  const float exact = std::abs(side - float(pixels)) < 1 ? float(pixels) : side;
  canvas.DrawPicture(picture, {center.x - exact / 2, center.y - exact / 2, exact, exact});
}

void ModelView::Render(int pixels) {
  drawnPixels = pixels;
  View view;
  view.width = view.height = pixels;
  view.Update();
  FaceList faces, fitted;
  look.hasShadow = false;
  const Pose pose =
      Pose::From({}, {focus > 0 ? 26.0f : 0.0f, 0, 0}, {1, 1, 1}) * Pose::From({}, {0, turn, 0}, {1, 1, 1});
  BuildFaces(*model, look, pose, faces);
  // The picture is fitted to the model as it stands in its file, so that nothing jumps when parts move.
  ModelLook still;
  still.hasShadow = false;
  still.parts.resize(model->parts.size());
  if (const int around = model->FindPart(surroundings); around > 0) still.parts[size_t(around)].isShown = false;
  BuildFaces(*model, still, pose, fitted, focus);
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Vec3& point : fitted.points) {
    const float x = Dot(point, view.right), y = Dot(point, view.up);
    low = {std::min(low.x, x), std::min(low.y, y)};
    high = {std::max(high.x, x), std::max(high.y, y)};
  }
  view.size = std::max({0.1f, high.x - low.x, high.y - low.y}) * 0.51f * room;
  view.position = view.right * ((low.x + high.x) / 2) + view.up * ((low.y + high.y) / 2) - view.forward * 900;
  view.Update();
  // Drawn on black and on white: a pixel that is the same on both is solid, and one that differs most is empty.
  Picture onWhite;
  for (auto& [target, background] :
       {std::pair<Picture*, Color>{&picture, {0, 0, 0, 255}}, {&onWhite, {255, 255, 255, 255}}}) {
    Raster raster;
    raster.Begin(view);
    raster.Add(faces);
    raster.End(*target, background);
  }
  for (size_t i = 0; i < picture.pixels.size(); ++i) {
    const uint32_t dark = picture.pixels[i], light = onWhite.pixels[i];
    const uint32_t solid = 255 - std::min(255u, (light >> 8 & 255) - std::min(light >> 8 & 255, dark >> 8 & 255));
    const auto full = [&](int shift) { return solid ? std::min(255u, (dark >> shift & 255) * 255 / solid) : 0; };
    picture.pixels[i] = solid << 24 | full(16) << 16 | full(8) << 8 | full(0);
  }
}
