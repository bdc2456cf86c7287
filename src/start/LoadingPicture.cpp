#include "start/LoadingPicture.h"

#include "engine/Random.h"

// Houses look to the right and a little towards the viewer; the streets run along their fronts.
static constexpr float turn = 140, start = -36, end = 38, rowWidth = 29;

LoadingPicture::LoadingPicture() {
  BuildScenery();
  BuildTown();
}

Vec3 LoadingPicture::At(float along, float aside) {
  const float angle = Radians(turn);
  const Vec3 front{std::sin(angle), 0, std::cos(angle)};
  return Vec3{-front.z, 0, front.x} * along + front * aside;
}

void LoadingPicture::BuildScenery() {
  const auto strip = [&](float aside, float width, float height, const char* color) {
    const Vec3 up{0, height, 0};
    scenery.Add(std::array{At(-300, aside - width / 2) + up, At(300, aside - width / 2) + up,
                           At(300, aside + width / 2) + up, At(-300, aside + width / 2) + up},
                SolidModel::PaletteColor(color));
  };
  strip(0, 600, 0, "grass");
  for (int row = -4; row <= 3; ++row) {
    strip(float(row) * rowWidth, 10.4f, 0.02f, "pavement");
    strip(float(row) * rowWidth, 7, 0.04f, "road");
    for (float along = -150; along < 150; along += 6) {
      const Vec3 up{0, 0.06f, 0};
      const float aside = float(row) * rowWidth;
      scenery.Add(std::array{At(along, aside - 0.2f) + up, At(along + 2.6f, aside - 0.2f) + up,
                             At(along + 2.6f, aside + 0.2f) + up, At(along, aside + 0.2f) + up},
                  SolidModel::PaletteColor("road line"));
    }
  }
}

void LoadingPicture::BuildTown() {
  Random random(11);
  for (int row = -4; row <= 4; ++row) {
    const float street = float(row) * rowWidth;
    int plot = row * 2 + 40;
    for (float along = -98 + float(row % 2) * 5; along < 110; along += 13.2f, ++plot) {
      // Each plot has a house in the end, also where a pile lies at first.
      const int kind = 1 + (plot * 2 + row) % 3;
      const std::string before =
          plot % 4 == 1 ? fmt::format("pile{}", random.Int(1, 4)) : fmt::format("house{}_1", kind);
      places.push_back({before, fmt::format("house{}_4", kind), At(along, street - 11), turn});
      // Trees and bushes stand between this street and the next one's gardens.
      places.push_back({"tree_dead", plot % 3 ? "tree" : "tree_pine", At(along + 5, street + 8), float(plot) * 50});
      places.push_back({plot % 5 ? "weeds" : "wreck", "bush", At(along - 1, street + 7.5f), float(plot) * 70});
    }
  }
}

// A change takes a little way: the old thing shrinks, the new one pops up.
void LoadingPicture::Update(Place& place) const {
  const Vec3 passed = At(Lerp(start, end, truck), 0);
  const Vec3 along = At(1, 0);
  const float change = Clamp01((Dot(passed, along) - Dot(place.at, along) - 2) / 9);
  if (change == place.change) return;
  place.change = change;
  place.faces.Clear();
  const bool isNew = change >= 0.35f;
  const float size = isNew ? Apply(Ease::OutBack, (change - 0.35f) / 0.65f) : 1 - change;
  BuildFaces(SolidModel::Find(isNew ? place.after : place.before), {},
             Pose::From(place.at, {0, place.turn, 0}, Vec3{1, 1, 1} * std::max(0.05f, size)), place.faces);
}

void LoadingPicture::Draw(Canvas& canvas) {
  View view;
  view.width = int(Area().width), view.height = int(Area().height);
  view.size = 42 * std::max(1.0f, float(view.height) / float(view.width) / 1.78f);
  view.Update();
  view.position = Vec3{0, 0, 0} - view.forward * 400;
  raster.Begin(view);
  raster.Add(scenery);
  // Whatever is farther outside is left out: not even a house's shadow reaches into the picture from there.
  const Rect near = Rect{0, 0, float(view.width), float(view.height)}.Inset(-20 * view.scale);
  for (Place& place : places) {
    const Vec3 on = view.ToScreen(place.at);
    if (!near.Contains({on.x, on.y})) continue;
    Update(place);
    raster.Add(place.faces);
  }
  FaceList driving;
  BuildFaces(SolidModel::Find("truck2"), {},
             Pose::From(At(Lerp(start, end, truck), -1.7f), {0, turn - 90, 0}, {1, 1, 1}), driving);
  raster.Add(driving);
  raster.End(picture, SolidModel::PaletteColor("grass"));
  canvas.DrawPicture(picture, Area());
}
