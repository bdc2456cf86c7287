#include "engine/ModelPicture.h"

// On black and on white the same pixels differ by as much as the background shines through.
static Picture Develop(const Picture& onBlack, const Picture& onWhite) {
  Picture result(onBlack.width, onBlack.height);
  for (size_t i = 0; i < result.pixels.size(); ++i) {
    const uint32_t dark = onBlack.pixels[i], light = onWhite.pixels[i];
    const uint32_t alpha = 255 - std::min(255u, (light >> 8 & 0xFF) - std::min(light >> 8 & 0xFF, dark >> 8 & 0xFF));
    if (alpha == 0) continue;
    const auto part = [&](int shift) { return std::min(255u, (dark >> shift & 0xFF) * 255 / alpha) << shift; };
    result.pixels[i] = alpha << 24 | part(16) | part(8) | part(0);
  }
  return result;
}

static Picture Take(const ModelShot& shot, int width, int height) {
  const SolidModel& model = SolidModel::Find(shot.model);
  ModelLook look;
  look.hasShadow = shot.hasShadow && shot.focus.empty();
  look.paints.resize(model.paints.size());
  for (size_t i = 0; i < model.paints.size(); ++i) {
    const auto paint = shot.paints.find(model.paints[i].name);
    if (paint != shot.paints.end()) look.paints[i] = paint->second;
  }
  look.parts.resize(model.parts.size());
  for (size_t i = 1; i < model.parts.size(); ++i) look.parts[i].isShown = !shot.hidden.contains(model.parts[i].name);

  const float lean = shot.focus.empty() ? 0 : 26;
  const Pose pose = Pose::From({}, {lean, 0, 0}, {1, 1, 1}) * Pose::From({}, {0, shot.turn, 0}, {1, 1, 1});
  FaceList faces, fitted;
  BuildFaces(model, look, pose, faces);
  // What must fit in: the whole, or only the part in focus.
  ModelLook focus = look;
  focus.hasShadow = false;
  const int part = shot.focus.empty() ? 0 : model.FindPart(shot.focus);
  BuildFaces(model, focus, pose, fitted, std::max(0, part));

  View view;
  view.width = width;
  view.height = height;
  view.Update();
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Vec3& point : fitted.points) {
    const float x = Dot(point, view.right), y = Dot(point, view.up);
    low = {std::min(low.x, x), std::min(low.y, y)};
    high = {std::max(high.x, x), std::max(high.y, y)};
  }
  if (low.x > high.x) return Picture(width, height);
  const Vec2 middle = (low + high) / 2, half = (high - low) / 2;
  view.size = std::max(half.y, half.x * float(height) / float(width)) * 1.06f + 1e-3f;
  view.Update();
  view.position = view.right * middle.x + view.up * middle.y - view.forward * 200;
  Picture pictures[2];
  for (const int i : {0, 1}) {
    Raster raster;
    raster.Begin(view);
    raster.Add(faces);
    raster.End(pictures[i], i ? Color{255, 255, 255, 255} : Color{0, 0, 0, 255});
  }
  return Develop(pictures[0], pictures[1]);
}

std::shared_ptr<const Picture> TakePicture(const ModelShot& shot, int width, int height) {
  static std::map<std::tuple<ModelShot, int, int>, std::shared_ptr<const Picture>> taken;
  std::shared_ptr<const Picture>& picture = taken[{shot, width, height}];
  if (!picture) picture = std::make_shared<Picture>(Take(shot, width, height));
  return picture;
}
