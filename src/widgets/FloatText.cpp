#include "widgets/FloatText.h"

#include "engine/Model.h"
#include "engine/Screen.h"

static Ref<Widget> OverWorld(const Ref<Component>& where, const std::string& text, float width) {
  if (!Screen::IsWatched() || !Screen::Shows(where->Position())) return {};
  // The text begins just over a truck, but before the roof of a house.
  const Ref<Model> model = where->Find<Model>();
  const float height = model ? model->Bounds().max.y - where->Position().y + 3 : 12;
  const Ref<Pin> pin = Ui::Root(Layer::Pins).Create<Pin>(where, Vec3{0, std::min(12.0f, height), 0}, 140);
  pin->SetSize({width, 76});
  pin->Create<Text>(text, 62, Theme::Get("text light"))->Bold().Align(0.5f).Outline(6, Theme::Get("text")).Fill();
  return pin;
}

// The note is no child of the widget, or the widget's list would cut it off.
static Ref<Widget> AtWidget(const Ref<Widget>& widget, const std::string& text, Color color) {
  static Ref<Surface> note;
  if (note) note->Destroy();
  // A note at a sign over the town lies among the signs, so that a window that opens covers it, too.
  note = Ui::Root(widget->object->FindAbove<Pin>() ? Layer::Pins : Layer::Popups).Create<Surface>(color, 32);
  const Ref<Text> words = note->Create<Text>(text, 36, Theme::Get("text light"));
  words->Bold().Align(0.5f).Fill();
  const Vec2 size = words->Wanted() + Vec2{60, 30};
  const auto stayBeside = [note = note, widget, size] {
    const Vec2 corner = Ui::ToUnits({widget->Area().x + widget->Area().width, widget->Area().y});
    const float left = corner.x - size.x;
    note->At({0, 0}, {corner.x > 0 ? std::max(20.0f, left) : left, corner.y - size.y + 16}, size);
  };
  note->Shadow(14);
  stayBeside();
  // The note follows the widget. A sign over the town may also go out of sight: then the note goes, too.
  note->Every(Clock::Real, 0, 1.0f / 60,
              [note = note, widget, stayBeside] { widget && widget->IsVisible() ? stayBeside() : note->Destroy(); });
  return note;
}

Ref<Widget> FloatText(const Ref<Component>& where, const std::string& text, const FloatLook& look) {
  if (!where) return {};
  const Ref<Widget> widget = where->Find<Widget>();
  const Ref<Widget> note = widget ? AtWidget(widget, text, look.bubble) : OverWorld(where, text, look.width);
  if (!note) return {};
  note->object->SetLocalScale(look.scale * 0.4f);
  Scale(note, look.scale, 0.25f).Ease(Ease::OutBack).On(Clock::Real);
  MoveLocal(note, {0, widget ? -26.0f : -120.0f, 0}, widget ? 0.3f : look.seconds + 0.4f)
      .Ease(Ease::OutCubic)
      .On(Clock::Real);
  FadeAway(note, 0.4f).Delay(look.seconds);
  return note;
}
