#include "ui/ChapterPage.h"

#include "core/GameChapter.h"
#include "engine/Canvas.h"
#include "engine/Screen.h"

static Color Background(int level) {
  static constexpr const char* colors[] = {"#3F9C86", "#3F8FC2", "#D27A3C", "#6F62B5"};
  return *Color::Parse(colors[std::clamp<int>(level, 0, std::size(colors) - 1)]);
}

// The town's roofs along the lower edge, from side to side: the farther ones taller and paler.
static void DrawSilhouette(Canvas& canvas, Color sky) {
  struct House {
    float width, height, roof;
  };
  static constexpr House houses[] = {{96, 190, 6},  {74, 280, 37}, {120, 150, 10}, {60, 330, 8},  {104, 215, 52},
                                     {84, 170, 6},  {66, 300, 33}, {132, 190, 8},  {90, 250, 45}, {70, 140, 6},
                                     {110, 235, 8}, {58, 345, 29}, {100, 165, 50}, {80, 270, 8}};
  const float unit = Screen::Unit(), ground = float(Screen::Height());
  for (const bool isNear : {false, true}) {
    const Color wall = Mix(sky, {30, 34, 70, 255}, isNear ? 0.26f : 0.13f),
                pane = Mix(wall, {255, 226, 150, 255}, 0.4f);
    size_t number = isNear ? 5 : 0;
    for (float x = isNear ? -40 * unit : 0; x < float(Screen::Width()); ++number) {
      const House& house = houses[number % std::size(houses)];
      const float width = house.width * 1.5f * unit, height = house.height * (isNear ? 0.75f : 1.15f) * unit;
      canvas.FillRound({x, ground - height, width, height + 4}, Corners(house.roof * 1.5f * unit, 0), wall);
      for (int light = 0; isNear && light < 6; ++light) {
        if ((number * 7 + size_t(light) * 5) % 3 == 0) continue;
        canvas.FillRound({x + width * (light % 2 ? 0.6f : 0.22f), ground - height + (70 + 52 * float(light / 2)) * unit,
                          22 * unit, 28 * unit},
                         4 * unit, pane);
      }
      x += width + (isNear ? 22 : 4) * unit;
    }
  }
}

void ChapterPage::OnCreate() {
  Fill();
  Create<Surface>(Color{0, 0, 0, 0}, 0)->Solid().CoverScreen();
}

static void ShowTown(bool shown) {
  for (const Layer layer : {Layer::Pins, Layer::Hud}) Ui::Root(layer).SetShown(shown);
}

void ChapterPage::OnEnable() { ShowTown(false); }

// The town comes back after the last page only, as one page may follow another.
void ChapterPage::OnDisable() {
  const std::vector<Ref<ChapterPage>> pages = object->Parent()->FindAllBelow<ChapterPage>();
  const bool isLast = std::none_of(pages.begin(), pages.end(), [this](const Ref<ChapterPage>& page) {
    return page.Get() != this && page->IsVisible();
  });
  if (isLast) ShowTown(true);
}

void ChapterPage::Draw(Canvas& canvas) {
  const Color color = Background(GameChapter::CurrentPrestigeLevel());
  const Rect all{0, 0, float(Screen::Width()), float(Screen::Height())};
  if (!window || opening <= 0) {
    canvas.FillRect(all, color);
    return DrawSilhouette(canvas, color);
  }
  const Rect& area = window->Area();
  const float zoom = Zoom();
  const Rect hole = area.Inset((1 - opening) * std::min(area.width, area.height) / 2);
  DrawOutlook(canvas, area);
  canvas.FillAround(hole, 56 * zoom, color);
  DrawSilhouette(canvas, color);
  canvas.DrawRound(hole.Inset(-16 * zoom), 72 * zoom, 22 * zoom, Theme::Get("panel"));
}

// The opening through which one sees the town. In a wide window it reaches from edge to edge.
struct Lookout : Widget {
  Lookout(float above, float below) : above(above), below(below) {}
  void Measure() override {
    const float beside = (Screen::SafeArea().width / Screen::Unit() - 1080) / 2,
                side = 70 - (Screen::IsWide() ? beside : 0);
    Fill(side, above, side, below);
  }
  const float above, below;
};

Widget& ChapterPage::OpenWindow(Widget& room, float above, float below) {
  window = room.Create<Lookout>(above, below);
  // With an ease that never overshoots: for a moment the opening would cut into the words above it.
  Animate(this, 0, 1, 0.7f, [this](float part) { opening = part; }).Ease(Ease::OutCubic).On(Clock::Real);
  return *window;
}

void ChapterPage::AskForTap(const std::string& key, std::function<void()> onTap) {
  tapToContinueButton = Create<Button>(Color{0, 0, 0, 0});
  tapToContinueButton->Thick(0).CoverScreen();
  // By this name Escape finds the button, too.
  tapToContinueButton->object->name = "Close";
  const Ref<Text> hint =
      tapToContinueButton->Create<Text>(Tr("prestige", key), Theme::Size("label"), Theme::Get("text light"));
  hint->Bold().Align(0.5f).At({0.5f, 1}, {0, -90}, {900, 60});
  Scale(hint, 1.08f, 0.6f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  tapToContinueButton->onClick.Add(this, [this, onTap = std::move(onTap)] {
    std::exchange(tapToContinueButton, {})->Destroy();
    onTap();
  });
}

Ref<Text> ChapterPage::AddText(float fromTop, float size, std::string text) {
  const Ref<Text> line = Create<Text>(std::move(text), size, Theme::Get("text light"));
  line->Bold().Wrap().Align(0.5f).At({0.5f, 0}, {0, fromTop}, {960, size * 2.4f});
  return line;
}

void ChapterPage::PopUp(const Ref<Widget>& widget, float delay) {
  widget->object->SetLocalScale({0, 0, 1});
  Scale(widget, 1, 0.45f).Ease(Ease::OutBack).Delay(delay).On(Clock::Real);
}

// Rays that shine from the middle and fade away.
class Rays : public Widget {
 public:
  void Draw(Canvas& canvas) override {
    const int side = std::max(1, int(size.x * Screen::Unit()));
    if (picture.width != side) Shine(side);
    canvas.DrawPicture(picture, Area());
  }

 private:
  void Shine(int side) {
    picture = Picture(side, side);
    const float middle = float(side) / 2;
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        const Vec2 from{float(x) - middle, float(y) - middle};
        const float far = from.Length() / middle, ray = Clamp01(0.5f + 3 * std::sin(std::atan2(from.y, from.x) * 14));
        const float light = Clamp01(1 - far) * (0.35f + 0.3f * ray);
        picture.Row(y)[x] = uint32_t(light * 255) << 24 | 0xFFF6D8;
      }
    }
  }
  Picture picture;
};

void ChapterPage::AddGlow(Widget& room, Vec2 offset, float size) {
  const Ref<Rays> rays = room.Create<Rays>();
  rays->At({0.5f, 0.5f}, offset, {size * 1.4f, size * 1.4f});
  PopUp(rays);
}

// Gets smaller with its room, so that no roof touches what is written above it.
struct QuarterPicture : Widget {
  QuarterPicture() { At({0.5f, 0.5f}, {}, {1080, 900}); }
  void Measure() override {
    const Vec2 room = Of(*object->Parent())->Size();
    object->SetLocalScale(std::min({1.0f, room.x / size.x, room.y / size.y}));
  }
};

void ChapterPage::ShowQuarter(Widget& room, int level) {
  const Ref<QuarterPicture> stage = room.Create<QuarterPicture>();
  AddGlow(*stage, {}, 960);
  const Ref<ModelView> quarter = stage->Create<ModelView>(fmt::format("quarter_{}", level + 1), Vec2{1060, 1060}, 219);
  quarter->At({0.5f, 0.5f}, {}, {1060, 1060});
  PopUp(quarter, 0.15f);
}

Ref<ModelView> ChapterPage::AddCup(Widget& room, int level, Vec2 size) {
  const Ref<ModelView> cup = room.Create<ModelView>("trophy", size, 180);
  cup->Create<Text>(std::to_string(level + 1), size.y * 0.2f, Theme::Get("text light"))
      ->Bold()
      .Outline(size.y * 0.02f, Theme::Get("orange dark"))
      .Align(0.5f)
      .At({0.5f, 0.42f}, {}, {size.x, size.y * 0.26f});
  return cup;
}
