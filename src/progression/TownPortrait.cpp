#include "progression/TownPortrait.h"

#include "engine/Camera.h"
#include "engine/Model.h"
#include "engine/Screen.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "town/View_IndiHousing.h"

namespace {

// The town with the panes of all houses that have power in one colour.
Picture TakePicture(const View& view, Color light) {
  std::vector<std::pair<Ref<Model>, std::vector<std::optional<Color>>>> before;
  const auto paint = [&](const Ref<Model>& model, const char* what) {
    if (!model->MayBeIn(view)) return;
    before.emplace_back(model, model->Look().paints);
    model->SetPaint(what, light);
  };
  for (const Ref<View_IndiHousing>& house : Controller_Housing::Instance()->listHousingView) {
    const IndiHousingData& home = *house->HousingData;
    if (home.isStartedTrashGeneration && !home.isElectricityCut) paint(house->building, "glass");
  }
  Picture picture(view.width, view.height);
  DrawWorld(picture, view, Camera::Active()->background);
  // Only the colours are put back: parts that move have to stay where they are.
  for (const auto& [model, paints] : before) {
    ModelLook look = model->Look();
    look.paints = paints;
    model->SetLook(std::move(look));
  }
  return picture;
}

// The home in the midst of all others; as long as nobody lives in town, whatever the player sees.
Vec3 HeartOfTown() {
  std::vector<Vec3> homes;
  Vec3 middle;
  for (const Ref<View_IndiHousing>& house : Controller_Housing::Instance()->listHousingView) {
    if (house->HousingData->isStartedTrashGeneration) homes.push_back(house->Position());
  }
  if (homes.empty()) return Camera::Active()->Focus();
  for (const Vec3& home : homes) middle += home / float(homes.size());
  return std::ranges::min(homes, {}, [&](const Vec3& home) { return (home - middle).Length(); });
}

using Rgb = std::array<float, 3>;
Rgb Parts(uint32_t color) { return {float(color >> 16 & 255), float(color >> 8 & 255), float(color & 255)}; }
uint32_t Join(const Rgb& color) {
  const auto part = [](float value) { return uint32_t(std::clamp(value, 0.0f, 255.0f)); };
  return 255u << 24 | part(color[0]) << 16 | part(color[1]) << 8 | part(color[2]);
}

// How much light falls on each place from windows nearby: their brightness in coarse squares, and soft between them.
class Glow {
 public:
  Glow(const Picture& lit, const Picture& dark, int square)
      : square(square), columns(lit.width / square + 3), light(size_t(columns) * (lit.height / square + 3)) {
    const float share = 1.0f / float(square * square) / 255;
    for (int y = 0; y < lit.height; ++y) {
      for (int x = 0; x < lit.width; ++x)
        At(x / square + 1, y / square + 1) += share * (Parts(lit.Row(y)[x])[1] - Parts(dark.Row(y)[x])[1]);
    }
  }
  float Around(int x, int y) const {
    const float across = float(x) / float(square) + 0.5f, down = float(y) / float(square) + 0.5f;
    const int column = int(across), row = int(down);
    const float right = across - float(column), below = down - float(row);
    return Lerp(Lerp(At(column, row), At(column + 1, row), right),
                Lerp(At(column, row + 1), At(column + 1, row + 1), right), below);
  }

 private:
  float& At(int column, int row) { return light[size_t(row) * columns + column]; }
  float At(int column, int row) const { return light[size_t(row) * columns + column]; }
  int square, columns;
  std::vector<float> light;
};

}  // namespace

// Taken twice, with white and with black panes: where the two differ there is a window.
void TownPortrait::Take(const View& size) {
  View view = size;
  // The same piece of the town, however tall the picture is.
  LookAt(view, HeartOfTown(), 18 * std::max(1.0f, float(view.height) / 560 / Screen::Unit()));
  const Picture lit = TakePicture(view, {255, 255, 255, 255}), dark = TakePicture(view, {0, 0, 0, 255});
  const Glow near(lit, dark, std::max(4, int(13 * Screen::Unit()))),
      far(lit, dark, std::max(8, int(52 * Screen::Unit())));
  static constexpr Rgb moonlight{0.30f, 0.38f, 0.68f}, lamp{255, 214, 130}, dawn{1.08f, 0.93f, 0.82f};
  night = picture;
  for (int y = 0; y < view.height; ++y) {
    for (int x = 0; x < view.width; ++x) {
      const Rgb white = Parts(lit.Row(y)[x]), black = Parts(dark.Row(y)[x]);
      const float pane = (white[1] - black[1]) / 255, shine = 1.6f * near.Around(x, y) + 3.2f * far.Around(x, y);
      Rgb atNight, atDawn;
      for (size_t i = 0; i < 3; ++i) {
        atDawn[i] = black[i] * dawn[i] + lamp[i] * (0.95f * pane + 0.06f * shine);
        atNight[i] =
            black[i] * moonlight[i] + lamp[i] * (1.25f * pane + 0.3f * shine) + black[i] * lamp[i] / 255 * shine;
      }
      picture.Row(y)[x] = Join(atDawn);
      night.Row(y)[x] = Join(atNight);
    }
  }
  RoundCorners(picture);
  RoundCorners(night);
  night.Changed();
}

void TownPortrait::Draw(Canvas& canvas) {
  TownPicture::Draw(canvas);
  const float alpha = std::exchange(canvas.alpha, canvas.alpha * darkness);
  if (darkness > 0) canvas.DrawPicture(night, Area());
  canvas.alpha = alpha;
}

void TownPortrait::LetSunRise(float seconds) {
  Animate(this, 1, 0, seconds, [this](float part) { darkness = part; })
      .Delay(seconds / 3)
      .Ease(Ease::InOutSine)
      .On(Clock::Real);
}
