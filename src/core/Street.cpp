#include "core/Street.h"

#include "engine/Camera.h"
#include "engine/Engine.h"
#include "engine/Model.h"
#include "engine/Screen.h"
#include "engine/SolidModel.h"

static constexpr float road = 24;

class Ground : public WorldPainter {
 public:
  Ground() {
    for (const int side : {-1, 1}) {
      const float middle = side * road;
      for (const auto& [width, color] : {std::pair{7.6f, "pavement"}, {6.0f, "road"}}) {
        const float height = width < 7 ? 0.04f : 0.02f, from = middle - width / 2, to = middle + width / 2;
        faces.Add(
            std::array<Vec3, 4>{Vec3{-300, height, from}, {-300, height, to}, {300, height, to}, {300, height, from}},
            SolidModel::PaletteColor(color));
        faces.Add(
            std::array<Vec3, 4>{Vec3{from, height, -300}, {from, height, 300}, {to, height, 300}, {to, height, -300}},
            SolidModel::PaletteColor(color));
      }
    }
  }
  void Paint(Raster& raster) override { raster.Add(faces); }

 private:
  FaceList faces;
};

// Goes round the block for ever.
class StreetTruck : public Component {
 public:
  void OnCreate() override { Create<Model>("truck1"); }
  void OnEnable() override { Start(Round()); }

 private:
  Routine Round() {
    const std::array<Vec3, 4> corners{Vec3{-road, 0, -road}, {-road, 0, road}, {road, 0, road}, {road, 0, -road}};
    SetPosition(corners[0]);
    for (size_t next = 1;; ++next) {
      object->LookAlong(corners[next % 4] - Position());
      Tween drive = Move(this, corners[next % 4], 2 * road / 8);
      drive.Ease(Ease::Linear);
      co_await drive;
    }
  }
};

void BuildStreet(Object& scene) {
  scene.Create<Ground>();
  scene.Create<StreetTruck>();
  const std::array roofs{"roof", "roof2", "wood"};
  for (int i = 0; i < 9; ++i) {
    const Vec3 place{float(i % 3 - 1) * 12.5f, 0, float(i / 3 - 1) * 13};
    const Ref<Model> house = scene.Create<Model>("house1_3");
    house->object->name = fmt::format("House {}", i + 1);
    house->SetPosition(place);
    house->SetPaint("roof", SolidModel::PaletteColor(roofs[size_t(i) % 3]));
    scene.Create<Model>("tree")->SetPosition(place + Vec3{5.8f, 0, 2});
  }
  const Ref<Camera> camera = scene.Create<Camera>();
  camera->size = 40;
  camera->SetPosition({0, 80, 0});
  camera->SetPosition(camera->StandFor({0, 0, 0}));
}
