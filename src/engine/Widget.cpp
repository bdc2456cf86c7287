#include "engine/Widget.h"

#include "engine/Camera.h"
#include "engine/Engine.h"
#include "engine/Screen.h"
#include "engine/SecondTaps.h"
#include "engine/Stage.h"

// By the objects' places in the table of live things. An entry whose widget is gone finds nothing.
static std::vector<EntityId> widgetsByObject;

Widget::Widget() {
  const size_t place = object->Id().index;
  if (place >= widgetsByObject.size()) widgetsByObject.resize(place * 2 + 1);
  if (!Entity::Find(widgetsByObject[place])) widgetsByObject[place] = Id();
}

Ref<Widget> Widget::Of(const Object& object) {
  const size_t place = object.Id().index;
  return place < widgetsByObject.size() ? Ref<Widget>(widgetsByObject[place]) : Ref<Widget>();
}

Widget& Widget::At(Vec2 where, Vec2 by, Vec2 wanted) {
  anchor = where;
  offset = by;
  size = wanted;
  margins.reset();
  return *this;
}

Widget& Widget::Fill(float left, float top, float right, float bottom) {
  margins = {left, top, right, bottom};
  return *this;
}

Widget& Widget::SetSize(Vec2 wanted) { return size = wanted, *this; }

std::vector<Ref<Widget>> Widget::WidgetsBelow() const {
  std::vector<Ref<Widget>> widgets;
  for (const Object* child : object->Children()) {
    if (!child->IsShown()) continue;
    if (const Ref<Widget> widget = Widget::Of(*child)) widgets.push_back(widget);
  }
  return widgets;
}

// So many times its size a pin has when the camera is nearest.
static constexpr float nearestPin = 1.35f;

// --- The screen

static constexpr int layerCount = 6;
static std::array<Ref<Object>, layerCount> layers;
static Ref<Object> processLayer;
// Who has which finger.
static std::map<int, Ref<Widget>> touched;
static int blocks = 0;
static bool isLayoutDue = false;

static void SettleLayout() {
  if (isLayoutDue) Ui::Layout();
}

const Rect& Widget::Area() const { return SettleLayout(), area; }
float Widget::Zoom() const { return SettleLayout(), zoom; }

InputBlock::InputBlock() { ++blocks; }
InputBlock::~InputBlock() { --blocks; }
bool InputBlock::IsOn() { return blocks > 0; }

Object& Ui::Root(Layer layer) {
  Object& scene = Engine::Get().Scene();
  Ref<Object>& root = layers[size_t(layer)];
  if (!root || root->Parent() != &scene) root = &scene.CreateChild("Layer");
  return *root;
}

Object& Ui::ProcessRoot() {
  if (!processLayer) processLayer = &Engine::Get().Process().CreateChild("Layer");
  return *processLayer;
}

static std::vector<Ref<Object>> AllRoots() {
  std::vector<Ref<Object>> roots;
  for (const Ref<Object>& layer : layers) {
    if (layer && layer->Parent() == &Engine::Get().Scene()) roots.push_back(layer);
  }
  if (processLayer) roots.push_back(processLayer);
  return roots;
}

void Ui::Reset() {
  layers = {};
  processLayer = {};
  touched.clear();
  isLayoutDue = false;
}

// The flat things keep a column, which is as a rule in the middle. In a wide window bars use its edges.
static Rect ColumnArea(float place = 0.5f) {
  const Rect safe = Screen::SafeArea();
  const float width = std::min(safe.width, 1080 * Screen::Unit());
  return {safe.x + (safe.width - width) * place, safe.y, width, safe.height};
}

Vec2 Ui::ToUnits(Vec2 pixel) { return (pixel - Vec2{ColumnArea().x, ColumnArea().y}) / Screen::Unit(); }

void Ui::LayoutWhenAsked() { isLayoutDue = true; }

// The pins that have their place already, and the things over which they hang.
static std::vector<std::pair<const Object*, Rect>> placedPins;

// Those of one thing stand on top of each other: no arrow hides a number.
static void StandOnOthers(const Object* thing, Rect& area) {
  for (size_t i = 0; i < placedPins.size(); ++i) {
    const auto& [other, its] = placedPins[i];
    const Rect both = area.Intersect(its);
    // Two that touch may overlap by what rounding leaves.
    if (both.width <= 0 || both.height < 0.5f) continue;
    if (other != thing && other->Parent() != thing && thing->Parent() != other) continue;
    area.y = its.y - area.height;
    // There it may meet one that it had passed.
    i = size_t(-1);
  }
  placedPins.emplace_back(thing, area);
}

void Ui::Layout() {
  isLayoutDue = false;
  placedPins.clear();
  StepEndlessTweens();
  for (const Ref<Object>& root : AllRoots()) {
    Rect area = ColumnArea();
    // What hangs on the world has the whole window, as the world has.
    if (root == layers[size_t(Layer::Pins)]) area = {0, 0, float(Screen::Width()), float(Screen::Height())};
    if (root == layers[size_t(Layer::Panels)] && Screen::IsWide()) area = ColumnArea(1);
    if (root == layers[size_t(Layer::Hud)] && Screen::IsWide()) area = Screen::SafeArea();
    Place(*root, area, Screen::Unit());
  }
}

void Ui::Place(Object& object, const Rect& parent, float zoom) {
  if (!object.IsShown()) return;
  const Ref<Widget> widget = Widget::Of(object);
  if (widget) {
    Guard(widget.Get(), "Measure", [&] { widget->Measure(); });
    PlaceWidget(*widget, parent, zoom);
    Guard(widget.Get(), "Arrange", [&] { widget->Arrange(); });
  }
  for (size_t i = 0; i < object.Children().size(); ++i) {
    if (widget) {
      Place(*object.Children()[i], widget->area, widget->zoom);
    } else {
      Place(*object.Children()[i], parent, zoom);
    }
  }
}

void Ui::PlaceWidget(Widget& widget, const Rect& parent, float zoom) {
  const Vec2 room{parent.width / zoom, parent.height / zoom};
  Rect units;
  if (widget.coversScreen) {
    const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    units = {(screen.x - parent.x) / zoom, (screen.y - parent.y) / zoom, screen.width / zoom, screen.height / zoom};
  } else if (widget.given) {
    units = *widget.given;
    widget.size = {units.width, units.height};
  } else if (widget.margins) {
    const auto& [left, top, right, bottom] = *widget.margins;
    units = {left, top, room.x - left - right, room.y - top - bottom};
    widget.size = {units.width, units.height};
  } else {
    units = {(room.x - widget.size.x) * widget.anchor.x + widget.offset.x,
             (room.y - widget.size.y) * widget.anchor.y + widget.offset.y, widget.size.x, widget.size.y};
  }
  widget.given.reset();
  const Vec3 moved = widget.object->LocalPosition();
  const float grown = widget.object->LocalScale().x;
  if (widget.isPin) {
    const Pin* pin = static_cast<Pin*>(&widget);
    const Ref<Camera> camera = Camera::Active();
    const bool isSeen =
        camera && pin->target && pin->target->IsVisible() && (pin->farthest <= 0 || camera->size <= pin->farthest);
    const float near = camera ? std::clamp(62 / camera->size, 0.45f, nearestPin) : 1;
    Vec2 at = isSeen ? camera->ToScreen(pin->target->Position() + pin->above) : Vec2{-10000, -10000};
    // Half a number at the edge tells nothing.
    if (at.x < 0 || at.x > float(Screen::Width())) at = {-10000, -10000};
    widget.zoom = zoom * grown * near;
    widget.area = {at.x + moved.x * zoom - units.width * widget.zoom / 2,
                   at.y + moved.y * zoom - units.height * widget.zoom, units.width * widget.zoom,
                   units.height * widget.zoom};
    // What rises or was moved by hand has a place of its own.
    if (isSeen && at.y > 0 && moved == Vec3()) StandOnOthers(pin->target->object, widget.area);
    return;
  }
  widget.zoom = zoom * grown;
  const float shrink = (1 - grown) / 2;
  widget.area = {parent.x + (units.x + moved.x + units.width * shrink) * zoom,
                 parent.y + (units.y + moved.y + units.height * shrink) * zoom, units.width * widget.zoom,
                 units.height * widget.zoom};
}

// Where bars, badges and panels lie.
static std::vector<Rect> barsOverPins;

static void FindBars(const Object& object) {
  if (!object.IsShown()) return;
  const Ref<Widget> widget = Widget::Of(object);
  const bool isBar = widget && widget->TakesTouch();
  if (isBar) barsOverPins.push_back(widget->Area());
  for (const Object* child : object.Children()) {
    // What lies within a bar is covered with it; arrows stand beside their panel.
    const Ref<Widget> part = isBar ? Widget::Of(*child) : Ref<Widget>();
    if (!isBar || (part && !widget->Area().Contains(part->Area().Center()))) FindBars(*child);
  }
}

// A label of the world that slides under a bar fades before it is cut.
static float SeenBesideBars(const Rect& label) {
  float covered = 0;
  for (const Rect& bar : barsOverPins) {
    const Rect both = label.Intersect(bar);
    covered = std::max(covered, std::min(both.width / label.width, both.height / label.height));
  }
  return Clamp01(1.4f - 2.8f * covered);
}

void Ui::Draw(Canvas& canvas) {
  SettleLayout();
  barsOverPins.clear();
  for (const Layer layer : {Layer::Hud, Layer::Panels}) {
    if (const Ref<Object>& root = layers[size_t(layer)]) FindBars(*root);
  }
  for (const Ref<Object>& root : AllRoots()) DrawObject(canvas, *root);
}

void Ui::DrawObject(Canvas& canvas, Object& object) {
  if (!object.IsShown()) return;
  const Ref<Widget> widget = Widget::Of(object);
  const float alpha = canvas.alpha;
  const Rect clip = canvas.clip;
  if (widget) {
    canvas.alpha *= widget->alpha;
    if (widget->isPin && widget->area.width > 0) canvas.alpha *= SeenBesideBars(widget->area);
    if (canvas.alpha <= 0.004f) return void(canvas.alpha = alpha);
    if (widget->area.width > 0 && widget->IsEnabled()) Guard(widget.Get(), "Draw", [&] { widget->Draw(canvas); });
    if (widget->Cuts()) canvas.clip = clip.Intersect(widget->area);
  }
  if (canvas.clip.width > 0 && canvas.clip.height > 0) {
    for (size_t i = 0; i < object.Children().size(); ++i) DrawObject(canvas, *object.Children()[i]);
  }
  canvas.clip = clip;
  if (widget) Guard(widget.Get(), "DrawOver", [&] { widget->DrawOver(canvas); });
  canvas.alpha = alpha;
}

static bool VisitObject(Object& object, const std::function<bool(Widget&)>& visit) {
  if (!object.IsShown()) return false;
  const Ref<Widget> widget = Widget::Of(object);
  if (widget && visit(*widget)) return true;
  for (size_t i = 0; i < object.Children().size(); ++i) {
    if (VisitObject(*object.Children()[i], visit)) return true;
  }
  return false;
}

bool Ui::Visit(const std::function<bool(Widget&)>& visit) {
  for (const Ref<Object>& root : AllRoots()) {
    if (VisitObject(*root, visit)) return true;
  }
  return false;
}

// What hangs out of a list that cuts its children isn't touched there.
static bool IsCutAway(const Widget& widget, Vec2 pixel) {
  for (const Object* above = widget.object->Parent(); above; above = above->Parent()) {
    const Ref<Widget> parent = Widget::Of(*above);
    if (parent && parent->Cuts() && !parent->Area().Contains(pixel)) return true;
  }
  return false;
}

Ref<Widget> Ui::At(Vec2 pixel) {
  Ref<Widget> top;
  Visit([&](Widget& widget) {
    if (widget.TakesTouch() && widget.IsEnabled() && widget.Covers(pixel) && !IsCutAway(widget, pixel)) top = &widget;
    return false;
  });
  return top;
}

void Ui::Take(int finger, Widget& next) {
  const Ref<Widget> before = std::exchange(touched[finger], Ref<Widget>(&next));
  Touch* touch = Input::FindTouch(finger);
  if (!touch || !before || before == Ref<Widget>(&next)) return;
  Touch cancelled = *touch;
  cancelled.phase = Touch::Phase::Cancelled;
  Guard(before.Get(), "OnTouch", [&] { before->OnTouch(cancelled); });
}

void Ui::StepTouches() {
  for (Touch& touch : Input::Touches()) {
    if (touch.phase == Touch::Phase::Began) {
      const Ref<Widget> hit = At(touch.position);
      const bool isHeard = !SecondTaps::Catch(touch, hit.Id()) && blocks == 0;
      touch.isTaken = hit || !isHeard;
      if (hit && isHeard) touched[touch.finger] = hit;
    }
    SecondTaps::Follow(touch);
    const auto found = touched.find(touch.finger);
    if (found == touched.end()) continue;
    const bool isDrag = (touch.position - touch.start).Length() > 14 * Screen::Unit();
    touch.isTaken = true;
    // One that begins on a sign in the town moves the town.
    if (found->second && isDrag && found->second->object->FindAbove<Pin>()) {
      Touch cancelled = touch;
      cancelled.phase = Touch::Phase::Cancelled;
      Guard(found->second.Get(), "OnTouch", [&] { found->second->OnTouch(cancelled); });
      touched.erase(touch.finger);
      touch.isTaken = false;
      continue;
    }
    // A drag that begins on a button of a list moves the list.
    if (found->second && isDrag && !dynamic_cast<Slider*>(found->second.Get())) {
      const Ref<Scroll> list = found->second->object->FindAbove<Scroll>();
      if (list && found->second != list && list->length > list->Length()) Take(touch.finger, *list);
    }
    const Ref<Widget> widget = found->second;
    if (touch.IsOver()) touched.erase(found);
    if (widget) Guard(widget.Get(), "OnTouch", [&] { widget->OnTouch(touch); });
  }
  if (Input::Wheel() == 0 || blocks > 0) return;
  const Ref<Widget> under = At(Input::Pointer());
  for (Object* above = under ? under->object : nullptr; above; above = above->Parent()) {
    const Ref<Widget> widget = Widget::Of(*above);
    if (widget && widget->TakesWheel()) return Guard(widget.Get(), "OnWheel", [&] { widget->OnWheel(Input::Wheel()); });
  }
}

Tween FadeAway(const Ref<Widget>& widget, float seconds, float from) {
  return Animate(widget, from, 0, seconds, [widget](float alpha) { widget->SetAlpha(alpha); })
      .On(Clock::Real)
      .Then([widget] { widget->Destroy(); });
}

// --- Text, pictures, surfaces

Text::Text(std::string text, float fontSize, Color color) : text(std::move(text)) {
  style.size = fontSize;
  style.color = color;
  size = {0, fontSize * 1.25f};
}

Text::Text(TextKey key, float fontSize, Color color) : Text(key.Find(), fontSize, color) { this->key = std::move(key); }

void Text::OnCreate() {
  if (!key) return;
  Texts::OnChanged().Add(this, [this] {
    if (key) text = key->Find();
  });
}

void Text::Set(std::string next) {
  text = std::move(next);
  key.reset();
}

Vec2 Text::Wanted() {
  measure.Set(text, style, {style.wraps ? size.x : 0, 0}, Screen::Unit());
  return measure.Size();
}

void Text::Draw(Canvas& canvas) {
  if (text.empty()) return;
  // Signs in town grow as the camera comes near, and their letters stay sharp.
  const float scale = Screen::Unit() * (Zoom() > 1.1f * Screen::Unit() ? nearestPin : 1);
  layout.Set(text, style, {size.x > 0 ? size.x : 0, size.y > 0 ? size.y : 0}, scale);
  if (style.outline <= 0) return layout.Draw(canvas, Area(), Zoom());
  // While it fades, its outline must not shine through the letters.
  const Vec2 needed = layout.Size() * Zoom();
  const Rect all{Area().x, Area().y, std::max(Area().width, needed.x), std::max(Area().height, needed.y)};
  canvas.DrawAsOne(all.Inset(-2 * style.outline * Zoom()), 1, [&] { layout.Draw(canvas, Area(), Zoom()); });
}

Image::Image(std::string icon, Vec2 wanted) : icon(std::move(icon)) { size = wanted; }

void Image::Draw(Canvas& canvas) {
  const float side = std::min(Area().width, Area().height);
  const Vec2 center = Area().Center();
  if (picture) {
    canvas.DrawPicture(*picture, Area(), tint);
  } else if (!icon.empty()) {
    // Drawn for its resting size, and stretched from there while it bounces.
    const int pixels = std::max(1, int(std::lround(std::min(size.x, size.y) * Screen::Unit())));
    const float exact = std::abs(side - float(pixels)) < 1 ? float(pixels) : side;
    canvas.DrawPicture(FindIcon(icon, pixels), {center.x - exact / 2, center.y - exact / 2, exact, exact}, tint);
  }
}

Surface::Surface(Color color, Corners corners) : color(color), corners(corners) {}

static Corners Scaled(Corners corners, float zoom) {
  for (float* corner : {&corners.topLeft, &corners.topRight, &corners.bottomRight, &corners.bottomLeft})
    *corner *= zoom;
  return corners;
}

void Surface::Draw(Canvas& canvas) {
  const float zoom = Zoom();
  const Corners round = Scaled(corners, zoom);
  Rect area = Area();
  if (shadowBlur > 0)
    canvas.FillShadow({area.x, area.y + 6 * zoom, area.width, area.height}, std::max(round.topLeft, round.bottomLeft),
                      shadowBlur * zoom, shadow);
  if (thickness > 0) {
    area.height -= thickness * zoom;
    canvas.DrawAsOne(Area(), float(color.a) / 255, [&] {
      // The same shape a little lower, of which only the lower half is seen.
      const Rect clip = canvas.clip;
      canvas.clip = clip.Intersect({area.x, std::floor(area.Center().y), area.width, area.height});
      canvas.FillRound({area.x, area.y + thickness * zoom, area.width, area.height}, round, edgeColor);
      canvas.clip = clip;
      canvas.FillRound(area, round, {color.r, color.g, color.b});
    });
  } else {
    canvas.FillRound(area, round, color);
  }
  if (borderWidth > 0) canvas.DrawRound(area, round, borderWidth * zoom, border);
}

Gauge::Gauge(Color color, Shape shape) : shape(shape), color(color), back(Theme::Get("fill back")) { size = {200, 22}; }

void Gauge::Draw(Canvas& canvas) {
  const Rect& area = Area();
  if (shape == Shape::Ring) {
    const float outer = std::min(area.width, area.height) / 2;
    canvas.FillRing(area.Center(), outer * 0.7f, outer, 1, back);
    canvas.FillRing(area.Center(), outer * 0.7f, outer, value, color);
    return;
  }
  canvas.FillRound(area, area.height / 2, back);
  if (value > 0)
    canvas.FillRound({area.x, area.y, std::max(area.height, area.width * value), area.height}, area.height / 2, color);
}

// --- Things to touch

std::function<void()> Button::onAnyPress;

Button::Button(Color color, Color edge, Corners corners) : Surface(color, corners) { Thick(edge); }

void Button::Click() {
  if (isActive) onClick.Raise();
}

Ref<Text> Button::AddLabel(std::string text, float size, Color color) {
  const Ref<Text> label = Create<Text>(std::move(text), size, color);
  label->Bold().Align(0.5f).Fill(8, 4, 8, 14);
  return label;
}

void Button::Release() {
  isPressed = false;
  Scale(this, 1, 0.22f).Ease(Ease::OutBack).On(Clock::Real);
}

bool Button::Covers(Vec2 pixel) const {
  const auto isThere = [pixel](const Object* child) {
    const Ref<Widget> widget = Widget::Of(*child);
    return widget && widget->IsVisible() && widget->Area().Contains(pixel);
  };
  return Area().Contains(pixel) || std::ranges::any_of(object->Children(), isThere);
}

void Button::OnTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) {
    if (!isActive || (onClick.IsEmpty() && onDown.IsEmpty())) return;
    isPressed = true;
    StopTweens(this);
    object->SetLocalScale({0.95f, 0.95f, 0.95f});
    if (onAnyPress) onAnyPress();
    onDown.Raise();
    return;
  }
  if (!isPressed) return;
  const bool isNear = Area().Inset(-24 * Zoom()).Contains(touch.position) || Covers(touch.position);
  const bool isInside = isNear && touch.phase != Touch::Phase::Cancelled;
  if (!isInside) {
    Release();
    onExit.Raise();
  } else if (touch.phase == Touch::Phase::Ended) {
    Release();
    const Ref<Button> self = this;
    onUp.Raise();
    if (self) Click();
  }
}

void Button::OnDisable() {
  if (std::exchange(isPressed, false)) onExit.Raise();
  object->SetLocalScale({1, 1, 1});
}

void Button::Draw(Canvas& canvas) {
  const Color plain = color, edge = edgeColor;
  if (!isActive) color = Theme::Get("grey").WithAlpha(float(color.a) / 255), edgeColor = Theme::Get("grey dark");
  Surface::Draw(canvas);
  color = plain;
  edgeColor = edge;
}

Slider::Slider(float from, float to) : from(from), to(to), value(from) { size = {500, 64}; }

void Slider::Set(float next) {
  const float before = value;
  SetQuietly(next);
  if (value != before) onChanged.Raise(value);
}

void Slider::OnTouch(const Touch& touch) {
  const float knob = Area().height / 2;
  Set(from + (to - from) * Clamp01((touch.position.x - Area().x - knob) / std::max(1.0f, Area().width - 2 * knob)));
}

void Slider::Draw(Canvas& canvas) {
  const Rect& area = Area();
  const float knob = area.height / 2, part = to > from ? (value - from) / (to - from) : 0;
  const float x = area.x + knob + (area.width - 2 * knob) * part, middle = area.y + knob;
  const Rect bar{area.x, middle - knob * 0.3f, area.width, knob * 0.6f};
  canvas.FillRound(bar, bar.height / 2, Theme::Get("fill back"));
  canvas.FillRound({bar.x, bar.y, x - bar.x, bar.height}, bar.height / 2, Theme::Get("fill"));
  canvas.FillCircle({x, middle + 3 * Zoom()}, knob * 0.92f, Theme::Get("shadow"));
  canvas.FillCircle({x, middle}, knob * 0.92f, Theme::Get("text light"));
  canvas.FillCircle({x, middle}, knob * 0.4f, Theme::Get("green"));
}

Toggle::Toggle(bool on) : isOn(on), knob(on) { size = {130, 70}; }

void Toggle::Set(bool on) {
  if (std::exchange(isOn, on) != on) onChanged.Raise(on);
}

void Toggle::OnTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended && Area().Inset(-20 * Zoom()).Contains(touch.position)) Set(!isOn);
}

void Toggle::OnFrame() { knob = MoveTowards(knob, isOn, Time::Frame(Clock::Real) * 6); }

void Toggle::Draw(Canvas& canvas) {
  const Rect& area = Area();
  const float radius = area.height / 2;
  canvas.FillRound(area, radius, Mix(Theme::Get("grey"), Theme::Get("green"), knob));
  canvas.FillCircle({area.x + radius + (area.width - 2 * radius) * knob, area.y + radius}, radius * 0.8f,
                    Theme::Get("text light"));
}

Ref<Field> Field::current;

Field::Field(std::string hint) : hint(std::move(hint)) { size = {600, 90}; }
void Field::Set(std::string next) { text = std::move(next); }

void Field::OnTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended && Area().Contains(touch.position)) current = this;
}

void Field::OnFrame() {
  if (current.Get() != this) return;
  text += Input::Text();
  for (const std::string& key : Input::Keys()) {
    if (key == "Backspace") {
      // Whole characters, not their bytes.
      while (!text.empty() && (uint8_t(text.back()) & 0xC0) == 0x80) text.pop_back();
      if (!text.empty()) text.pop_back();
    } else if (key == "Return" || key == "Escape") {
      current = {};
      onDone.Raise(text);
    }
  }
}

void Field::Draw(Canvas& canvas) {
  const float zoom = Zoom();
  canvas.FillRound(Area(), 20 * zoom, Theme::Get("row"));
  canvas.DrawRound(Area(), 20 * zoom, 4 * zoom, current.Get() == this ? Theme::Get("green") : Theme::Get("panel edge"));
  TextStyle style{.size = 38, .color = Theme::Get(text.empty() ? "text soft" : "text")};
  const bool blinks = current.Get() == this && std::fmod(Time::Now(Clock::Real), 1.0) < 0.5;
  layout.Set(text.empty() && current.Get() != this ? hint : text + (blinks ? "|" : ""), style, {size.x - 48, size.y},
             Screen::Unit());
  layout.Draw(canvas, {Area().x + 24 * zoom, Area().y, Area().width - 48 * zoom, Area().height}, zoom);
}

// --- Layouts

Stack::Stack(Direction direction, float gap, Vec2 padding) : direction(direction), gap(gap), padding(padding) {}

void Stack::Measure() {
  if (fits) (direction == Direction::Down ? size.y : size.x) = direction == Direction::Down ? Wanted().y : Wanted().x;
}

Vec2 Stack::Wanted() {
  float along = 0, across = 0;
  int count = 0;
  for (const Ref<Widget>& child : WidgetsBelow()) {
    if (child->isFree) continue;
    const Vec2 wanted = child->Wanted();
    if (child->growth == 0) along += direction == Direction::Down ? wanted.y : wanted.x;
    across = std::max(across, direction == Direction::Down ? wanted.x : wanted.y);
    ++count;
  }
  along += gap * float(std::max(0, count - 1));
  return direction == Direction::Down ? Vec2{std::max(size.x, across + 2 * padding.x), along + 2 * padding.y}
                                      : Vec2{along + 2 * padding.x, std::max(size.y, across + 2 * padding.y)};
}

// How wide it stands in a column that doesn't stretch it: as its content is. A text of several lines keeps its room, as
// other words may come there, or other letters with another window.
static float WidthInColumn(const Widget& child, float wanted) {
  const Text* const text = dynamic_cast<const Text*>(&child);
  return text && text->style.wraps && text->Size().x > 0 ? text->Size().x : wanted;
}

void Stack::Arrange() {
  const bool down = direction == Direction::Down;
  const std::vector<Ref<Widget>> children = WidgetsBelow();
  float fixed = -gap, shares = 0;
  std::vector<Vec2> wanted;
  for (const Ref<Widget>& child : children) {
    wanted.push_back(child->isFree ? Vec2() : child->Wanted());
    if (child->isFree) continue;
    shares += child->growth;
    fixed += gap + (child->growth > 0 ? 0 : down ? wanted.back().y : wanted.back().x);
  }
  const float room = (down ? size.y - 2 * padding.y : size.x - 2 * padding.x) - fixed;
  const float width = (down ? size.x - 2 * padding.x : size.y - 2 * padding.y);
  float at = down ? padding.y : padding.x;
  for (size_t i = 0; i < children.size(); ++i) {
    const Ref<Widget>& child = children[i];
    if (child->isFree) continue;
    const float length = child->growth > 0 ? std::max(0.0f, room * child->growth / shares)
                         : down            ? wanted[i].y
                                           : wanted[i].x;
    const float breadth = cross ? std::min(width, down ? WidthInColumn(*child, wanted[i].x) : wanted[i].y) : width;
    const float beside = (down ? padding.x : padding.y) + (width - breadth) * cross.value_or(0);
    child->PlaceAt(down ? Rect{beside, at, breadth, length} : Rect{at, beside, length, breadth});
    at += length + gap;
  }
}

Vec2 Grid::Wanted() {
  const int count = int(WidgetsBelow().size()), rows = (count + columns - 1) / columns;
  return {float(columns) * (cell.x + gap.x) - gap.x, std::max(0.0f, float(rows) * (cell.y + gap.y) - gap.y)};
}

void Grid::Arrange() {
  int i = 0;
  const float left = (size.x - (float(columns) * (cell.x + gap.x) - gap.x)) / 2;
  for (const Ref<Widget>& child : WidgetsBelow()) {
    child->PlaceAt(
        {left + float(i % columns) * (cell.x + gap.x), float(i / columns) * (cell.y + gap.y), cell.x, cell.y});
    ++i;
  }
}

float Scroll::Length() const { return direction == Stack::Direction::Down ? size.y : size.x; }

void Scroll::Arrange() {
  for (const Ref<Widget>& child : WidgetsBelow()) {
    const Vec2 wanted = child->Wanted();
    const bool down = direction == Stack::Direction::Down;
    length = down ? wanted.y : wanted.x;
    child->PlaceAt(down ? Rect{0, -position, size.x, std::max(length, size.y)}
                        : Rect{-position, 0, std::max(length, size.x), size.y});
    break;
  }
}

void Scroll::DrawOver(Canvas& canvas) {
  const float room = Length(), zoom = Zoom();
  if (length < room + 2) return;
  const float thumb = std::max(60.0f, room * room / length), at = Clamp01(position / (length - room)) * (room - thumb);
  const Rect units =
      direction == Stack::Direction::Down ? Rect{size.x - 15, at, 8, thumb} : Rect{at, size.y - 15, thumb, 8};
  canvas.FillRound({Area().x + units.x * zoom, Area().y + units.y * zoom, units.width * zoom, units.height * zoom},
                   4 * zoom, Theme::Get("fill back"));
}

void Scroll::ScrollTo(float next, float seconds) {
  // One that has just come doesn't know yet how long it is.
  if (length == 0) Ui::LayoutWhenAsked();
  SettleLayout();
  speed = 0;
  const float goal = std::clamp(next, 0.0f, std::max(0.0f, length - Length()));
  if (seconds <= 0) return void(position = goal);
  StopTweens(this);
  Animate(this, position, goal, seconds, [this](float value) { position = value; }).On(Clock::Real);
}

void Scroll::ShowChild(const Widget& child, float seconds) {
  const bool down = direction == Stack::Direction::Down;
  const Vec2 center = child.Area().Center(), own = Area().Center();
  ScrollTo(position + (down ? center.y - own.y : center.x - own.x) / Zoom(), seconds);
}

void Scroll::OnTouch(const Touch& touch) {
  const float moved = (direction == Stack::Direction::Down ? touch.delta.y : touch.delta.x) / Zoom();
  isDragged = !touch.IsOver();
  if (touch.phase == Touch::Phase::Began) StopTweens(this);
  position -= moved;
  const float frame = std::max(0.001f, Time::Frame(Clock::Real));
  if (isDragged) speed = Lerp(speed, -moved / frame, 0.4f);
}

void Scroll::OnWheel(float steps) { ScrollTo(position - steps * 160, 0.15f); }

void Scroll::OnFrame() {
  const float frame = Time::Frame(Clock::Real), most = std::max(0.0f, length - Length());
  if (!isDragged && speed != 0) {
    position += speed * frame;
    speed *= std::exp(-4 * frame);
    if (std::abs(speed) < 8) speed = 0;
  }
  // Beyond its ends it gives a little and comes back.
  const float inside = std::clamp(position, 0.0f, most);
  if (position == inside) return;
  if (isDragged) {
    position = inside + std::clamp(position - inside, -120.0f, 120.0f);
  } else {
    speed = 0;
    position = std::abs(position - inside) < 0.5f ? inside : Lerp(position, inside, std::min(1.0f, 14 * frame));
  }
}

Pin::Pin(Ref<Component> target, Vec3 above, float farthest) : target(target), above(above), farthest(farthest) {
  isPin = true;
}
