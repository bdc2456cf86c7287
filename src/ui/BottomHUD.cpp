#include "ui/BottomHUD.h"

#include "engine/Screen.h"
#include "engine/Texts.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/UIHandler.h"

void BottomHUD::OnCreate() {
  bar = Ui::Root(Layer::Hud).Create<Surface>(Theme::Get("panel"), Corners(48, 0));
  bar->Shadow().Solid().At({0.5f, 1}, {0, 0}, {1080, 206});
  scroll = bar->Create<Scroll>(Stack::Direction::Across);
  buttons = scroll->Create<Row>(0, Vec2{0, 22});
  more = bar->Create<Button>("row", 24);
  more->object->name = "More";
  more->Thick(5).At({1, 0}, {-10, 30}, {50, 100});
  moreArrow = more->Create<Image>("arrow_right");
  moreArrow->At({0.5f, 0.45f}, {}, {34, 34});
  more->onClick.Add(this, [this] { scroll->ScrollTo(IsPushedOn() ? 0 : 10000); });
}

bool BottomHUD::IsPushedOn() const { return scroll->Position() > 20; }

// The buttons share the bar, which grows in a wide window. When they are too many for it, the player can push them
// along: as many as have room are seen whole, and an arrow tells of the others.
void BottomHUD::ShareRoom() {
  static constexpr float least = 165, edges = 40, arrow = 50;
  const std::vector<Object*>& all = buttons->object->Children();
  const float shown =
      std::max<float>(1, std::count_if(all.begin(), all.end(), [](Object* one) { return one->IsShown(); }));
  const float width = std::clamp(shown * least + edges, 1080.0f, std::max(1080.0f, windowWidth));
  bar->SetSize({width, bar->Size().y});
  const bool hasMore = shown * least + edges > width;
  more->SetShown(hasMore);
  // Leaves room at the edges for the marks at the buttons' corners.
  scroll->Fill(20, 0, hasMore ? 20 + arrow : 20, 0);
  const float room = width - edges - (hasMore ? arrow : 0), seen = hasMore ? std::floor(room / least) : shown;
  for (const Object* one : all) Widget::Of(*one)->SetSize({room / seen, 170});
}

void BottomHUD::OnFrame() {
  const float width = float(Screen::Width()) / Screen::Unit();
  if (std::exchange(windowWidth, width) != width) ShareRoom();
  moreArrow->SetIcon(IsPushedOn() ? "arrow_left" : "arrow_right");
}

// The label belongs to the button: a tap on either opens the panel.
Ref<Button> BottomHUD::AddButton(const std::string& icon, const std::string& key, const char* color,
                                 std::function<void()> open) {
  const Ref<Button> button = buttons->Create<Button>(Color{0, 0, 0, 0});
  button->object->name = key;
  button->Thick(0);
  const Ref<Surface> face = button->Create<Surface>(Theme::Get(color), 34);
  face->Thick(Theme::Edge(color)).At({0.5f, 0}, {0, 0}, {128, 116});
  face->Create<Image>(icon)->At({0.5f, 0.35f}, {0, 0}, {76, 76});
  button->Create<Text>(TextKey{"common", key}, 32)->Align(0.5f).Fill(1, 126, 1, 0);
  button->onClick.Add(this, std::move(open));
  // The buttons stand in the order in which the game brings them, so that none moves when a new one comes.
  for (const char* next : {"depot", "town", "plants", "missions", "trash_hub", "municipality", "farm_hub",
                           "farmers_market", "new_town_hub", "new_town_trash_hub"}) {
    if (const Ref<Object> one = buttons->object->FindNamed(next))
      one->SetParent(*buttons->object, Object::Keep::LocalPose);
  }
  ShareRoom();
  return button;
}

void BottomHUD::ShowButton(const std::string& key, bool show) {
  if (const Ref<Object> button = buttons->object->FindNamed(key)) button->SetShown(show);
  ShareRoom();
}

void BottomHUD::FocusOn(const Ref<Component>& hub) {
  // A mission may lead here while a panel is open.
  UIHandler::Instance()->CloseAllPanel();
  IsometricCameraTouchControl::Instance()->LerpWithTween(hub->Position(), 1);
}

void BottomHUD::SetOpen(bool open) {
  if (std::exchange(isOpen, open) == open) return;
  StopTweens(bar);
  bar->Show();
  Tween slide = MoveLocal(bar, {0, open ? 0.0f : 260.0f, 0}, 0.3f);
  slide.On(Clock::Real);
  if (!open) slide.Then([bar = bar] { bar->Hide(); });
}
