// Draws models beside each other into a picture, so that a designer sees what the files make:
//   build/opt/modelsheet OUT.png [house1 tree …]     all models without names
#include "engine/Content.h"
#include "engine/SolidModel.h"

int main(int count, char** words) {
  if (count < 2) return fmt::print(stderr, "usage: modelsheet OUT.png [MODEL …]\n"), 1;
  std::vector<std::string> names(words + 2, words + count);
  if (names.empty()) {
    for (const auto& entry : std::filesystem::directory_iterator(Content::Folder() / "models")) {
      if (entry.path().extension() == ".model") names.push_back(entry.path().stem());
    }
    std::sort(names.begin(), names.end());
  }
  const int columns = int(std::ceil(std::sqrt(double(names.size()))));
  View view;
  view.width = view.height = 1600;
  FaceList ground;
  ground.Add(std::array{Vec3{-900, 0, -900}, Vec3{-900, 0, 900}, Vec3{900, 0, 900}, Vec3{900, 0, -900}}, SolidModel::PaletteColor("grass"));
  // Each model gets a field as wide as the largest one.
  std::vector<FaceList> lists(names.size());
  float field = 4;
  for (size_t i = 0; i < names.size(); ++i) {
    BuildFaces(SolidModel::Find(names[i]), {}, Pose::From({}, {0, 140, 0}, {1, 1, 1}), lists[i]);
    const Vec3 size = lists[i].bounds.Size();
    field = std::max({field, size.x * 1.1f, (size.z + size.y) * 0.62f});
  }
  Raster raster;
  view.size = field * float(columns) / 2;
  view.position = {0, 400, 0};
  view.Update();
  view.position = Vec3{0, 0, 0} - view.forward * 600;
  raster.Begin(view);
  raster.Add(ground);
  const float down = 1 / std::sin(Radians(View::pitch));
  for (size_t i = 0; i < names.size(); ++i) {
    const Vec3 at{(float(int(i) % columns) - float(columns - 1) / 2) * field, 0,
                  (float(columns - 1) / 2 - float(int(i) / columns)) * field * down - field * 0.3f};
    lists[i].Clear();
    BuildFaces(SolidModel::Find(names[i]), {}, Pose::From(at, {0, 140, 0}, {1, 1, 1}), lists[i]);
    raster.Add(lists[i]);
  }
  Picture picture;
  const auto begin = std::chrono::steady_clock::now();
  raster.End(picture, {165, 207, 127, 255});
  fmt::print("{} models, {} faces, drawn in {:.1f} ms\n", names.size(), raster.FaceCount(),
             std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  return picture.Save(words[1]) ? 0 : 1;
}
