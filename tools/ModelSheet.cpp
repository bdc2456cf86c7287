// Draws models beside each other into a picture, so that a designer sees what the files make:
//   build/opt/modelsheet OUT.png [house1_3 tree …]     all models without names
#include "engine/Content.h"
#include "engine/SolidModel.h"

int main(int count, char** words) {
  if (count < 2 || words[1][0] == '-') return fmt::print(stderr, "usage: modelsheet OUT.png [MODEL …]\n"), 1;
  std::vector<std::string> names(words + 2, words + count);
  if (names.empty()) {
    for (const auto& entry : std::filesystem::directory_iterator(Content::Folder() / "models")) {
      if (entry.path().extension() == ".model") names.push_back(entry.path().stem());
    }
    std::sort(names.begin(), names.end());
  }
  View view;
  view.Update();
  const Pose turned = Pose::From({}, {0, 140, 0}, {1, 1, 1});
  // Every model stands in the middle of its cell, which is as large as the largest of them needs.
  struct Cell {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  };
  std::vector<Cell> cells;
  float width = 1, height = 1;
  for (const std::string& name : names) {
    FaceList faces;
    BuildFaces(SolidModel::Find(name), {}, turned, faces);
    Cell cell;
    for (const Vec3& point : faces.points) {
      const float x = Dot(point, view.right), y = Dot(point, view.up);
      cell = {{std::min(cell.low.x, x), std::min(cell.low.y, y)}, {std::max(cell.high.x, x), std::max(cell.high.y, y)}};
    }
    width = std::max(width, (cell.high.x - cell.low.x) * 1.06f);
    height = std::max(height, (cell.high.y - cell.low.y) * 1.06f);
    cells.push_back(cell);
  }
  const int columns = std::max(1, int(std::round(std::sqrt(double(names.size()) * height / width))));
  const int rows = (int(names.size()) + columns - 1) / columns;
  view.width = 1600;
  view.height = int(1600 * (height * float(rows)) / (width * float(columns)));
  view.size = height * float(rows) / 2;
  view.Update();
  view.position = -view.forward * 900;

  FaceList all;
  all.Add(std::array{Vec3{-900, 0, -900}, Vec3{-900, 0, 900}, Vec3{900, 0, 900}, Vec3{900, 0, -900}},
          SolidModel::PaletteColor("grass"));
  for (size_t i = 0; i < names.size(); ++i) {
    const Vec2 middle = (cells[i].low + cells[i].high) / 2;
    const float x = (float(int(i) % columns) - float(columns - 1) / 2) * width - middle.x;
    const float y = (float(rows - 1) / 2 - float(int(i) / columns)) * height - middle.y;
    BuildFaces(SolidModel::Find(names[i]), {}, Pose::From({x, 0, y / view.up.z}, {0, 140, 0}, {1, 1, 1}), all);
  }
  Raster raster;
  raster.Begin(view);
  raster.Add(all);
  Picture picture;
  raster.End(picture, {165, 207, 127, 255});
  fmt::print("{} models, {} faces\n", names.size(), raster.FaceCount());
  return picture.Save(words[1]) ? 0 : 1;
}
