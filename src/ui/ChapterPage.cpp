#include "ui/ChapterPage.h"

#include "engine/Canvas.h"
#include "engine/Screen.h"
#include "progression/PrestigeHandler.h"

// What each chapter looks like, from the first to the last.
struct ChapterLook {
  const char* color;
  std::array<const char*, 3> models;
};
static constexpr ChapterLook looks[] = {{"#3F9C86", {"truck1", "house1_4", "incinerator"}},
                                        {"#3F8FC2", {"field_tomato", "farm_hub", "water_municipality"}},
                                        {"#D27A3C", {"forklift_loaded", "factory", "tower"}},
                                        {"#6F62B5", {"solar_farm", "cargo_station", "chip_factory"}}};
static const ChapterLook& Look(int level) { return looks[std::clamp<int>(level, 0, std::size(looks) - 1)]; }
static Color Background(int level) { return *Color::Parse(Look(level).color); }

void ChapterPage::OnCreate() {
  Fill();
  Create<Surface>(Color{0, 0, 0, 0}, 0)->Solid().CoverScreen();
}

static void ShowTown(bool shown) {
  for (const Layer layer : {Layer::Pins, Layer::Hud}) Ui::Root(layer).SetShown(shown);
}

void ChapterPage::OnEnable() { ShowTown(false); }

// One page may follow another.
void ChapterPage::OnDisable() {
  const std::vector<Ref<ChapterPage>> pages = object->Parent()->FindAllBelow<ChapterPage>();
  const bool isLast = std::none_of(pages.begin(), pages.end(), [this](const Ref<ChapterPage>& page) {
    return page.Get() != this && page->IsVisible();
  });
  if (isLast) ShowTown(true);
}

void ChapterPage::Draw(Canvas& canvas) {
  const Color color = Background(PrestigeHandler::CurrentPrestigeLevel());
  const Rect all{0, 0, float(Screen::Width()), float(Screen::Height())};
  if (!window || opening <= 0) return canvas.FillRect(all, color);
  const Rect& area = window->Area();
  const float zoom = Zoom();
  const Rect hole = area.Inset((1 - opening) * std::min(area.width, area.height) / 2);
  canvas.FillAround(hole, 56 * zoom, color);
  canvas.DrawRound(hole.Inset(-16 * zoom), 72 * zoom, 22 * zoom, Theme::Get("panel"));
}

// From edge to edge of a wide window.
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
  Animate(this, 0, 1, 0.7f, [this](float part) { opening = part; }).Ease(Ease::OutBack).On(Clock::Real);
  return *window;
}

void ChapterPage::AskForTap(const std::string& key, std::function<void()> onTap) {
  tapToContinueButton = Create<Button>(Color{0, 0, 0, 0});
  tapToContinueButton->Thick(0).CoverScreen();
  // So does Escape.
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

void ChapterPage::AddGlow(Widget& room, Vec2 offset, float size) {
  for (const float part : {1.0f, 0.76f}) {
    const Ref<Surface> circle = room.Create<Surface>(Theme::Get("veil").WithAlpha(0.55f), size * part / 2);
    circle->At({0.5f, 0.5f}, offset, {size * part, size * part});
    PopUp(circle);
  }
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
  // The last one stands in front, in the middle.
  static constexpr Vec2 places[] = {{-250, -150}, {250, -170}, {0, 130}};
  const ChapterLook& look = Look(level);
  const Ref<QuarterPicture> stage = room.Create<QuarterPicture>();
  AddGlow(*stage, {}, 960);
  for (size_t i = 0; i < look.models.size(); ++i) {
    const float size = i == 2 ? 620.0f : 500.0f;
    const Ref<ModelView> model = stage->Create<ModelView>(look.models[i], Vec2{size, size}, 205);
    model->At({0.5f, 0.5f}, places[i], {size, size});
    PopUp(model, 0.15f + 0.2f * float(i));
  }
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
