#include <benchmark/benchmark.h>

#include "engine/SolidModel.h"

// A frame of the busiest town at the widest zoom, on a 1080 x 1920 screen: some ten thousand faces, within 10 ms.
static void DrawTown(benchmark::State& state) {
  View view;
  view.size = float(state.range(0));
  view.Update();
  view.position = -view.forward * 300;
  const Color grass = SolidModel::PaletteColor("grass"), road = SolidModel::PaletteColor("road");
  std::vector<FaceList> lists(1);
  lists[0].Add(std::array{Vec3{-900, 0, -900}, Vec3{-900, 0, 900}, Vec3{900, 0, 900}, Vec3{900, 0, -900}}, grass);
  const Pose town = Pose::From({}, {0, 39, 0}, {1, 1, 1});
  for (int row = -12; row <= 12; ++row) {
    const float z = float(row) * 24;
    std::array strip{Vec3{-300, 0.03f, z - 12}, Vec3{-300, 0.03f, z - 6}, Vec3{300, 0.03f, z - 6},
                     Vec3{300, 0.03f, z - 12}};
    for (Vec3& corner : strip) corner = town.Point(corner);
    lists[0].Add(strip, road);
    for (int column = -16; column <= 16; ++column) {
      const float x = float(column) * 18;
      for (const auto& [name, offset] :
           {std::pair{"house1_3", Vec3{0, 0, 0}}, {"tree", {7, 0, 2}}, {"truck1", {0, 0, 9}}}) {
        lists.emplace_back();
        BuildFaces(SolidModel::Find(name), {}, town * Pose::From(Vec3{x, 0, z} + offset, {0, 180, 0}, {1, 1, 1}),
                   lists.back());
      }
    }
  }
  Raster raster;
  Picture picture;
  for (auto _ : state) {
    raster.Begin(view);
    for (const FaceList& list : lists) raster.Add(list);
    raster.End(picture, grass);
  }
  state.counters["faces"] = raster.FaceCount();
}
BENCHMARK(DrawTown)->Arg(60)->Arg(140)->Unit(benchmark::kMillisecond);
