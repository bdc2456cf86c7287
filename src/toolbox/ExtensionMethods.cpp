/*
 * Helpers for vectors, widgets, object trees, texts and splines that keep no state between calls.
 * The four slides share one function that fixes goal and easing. Both bounds functions climb down
 * the tree by calling themselves and merge the boxes of the children into that of the parent.
 * Slides, turns and shakes are animations, so they go on after the call has returned.
 */
#include "toolbox/ExtensionMethods.h"

#include "engine/Collider.h"
#include "toolbox/GameUtility.h"

void ExtensionMethods::ResetTransformation(Object& object) {
  object.SetPosition({});
  object.SetLocalTurn({});
  object.SetLocalScale({1, 1, 1});
}

// Scales up, rounds to whole numbers and scales back: with 2 places 1.237 becomes 123.7, 124 and
// then 1.24. With 0 places or fewer the factor stays 1.
Vec3 ExtensionMethods::Round(Vec3 vector, int decimalPlaces) {
  float factor = 1;
  for (int i = 0; i < decimalPlaces; ++i) factor *= 10;
  const auto round = [&](float value) { return std::nearbyint(value * factor) / factor; };
  return {round(vector.x), round(vector.y), round(vector.z)};
}

// Needs at least one point, since the sum is divided by their count.
Vec3 ExtensionMethods::Average(std::span<const Vec3> points) {
  return std::accumulate(points.begin(), points.end(), Vec3()) / float(points.size());
}

std::vector<Vec3> ExtensionMethods::SimpleMovingAverage(std::vector<Vec3> points, int size) {
  // The window must be odd to have a middle: a size of 4 becomes 3 with one neighbour on each
  // side, and 2 or less becomes 1.
  const size_t odd = size_t(std::max(1, size % 2 ? size : size - 1)), side = odd / 2;
  if (odd == 1 || odd > points.size()) return points;
  std::vector<Vec3> smooth = points;
  // Reads the untouched points and writes into the copy, so no smoothed value flows into the next.
  // Of 5 points with a window of 3, those at 1 to 3 change.
  for (size_t i = side; i + side < points.size(); ++i) {
    smooth[i] = Average(std::span(points).subspan(i - side, odd));
  }
  return smooth;
}

Vec3 ExtensionMethods::Min(std::span<const Vec3> points) {
  if (points.empty()) throw std::out_of_range("Vector is empty");
  Vec3 least = points[0];
  for (const Vec3& point : points) least = {std::min(least.x, point.x), std::min(least.y, point.y), least.z};
  return least;
}

Vec3 ExtensionMethods::ClampPosition(Vec3 position, Vec3 least, Vec3 most) {
  // If the bounds are crossed, the lower one wins: 5 between 8 and 3 gives 8. std::clamp would be
  // undefined there.
  const auto clamp = [](float value, float least, float most) { return std::max(least, std::min(value, most)); };
  return {clamp(position.x, least.x, most.x), clamp(position.y, least.y, most.y), clamp(position.z, least.z, most.z)};
}

static Tween Slide(const Ref<Widget>& widget, Vec3 way, float time) {
  // The goal is reckoned once, from where the widget stands at the call; a slide begun during
  // another starts from that halfway place.
  return MoveLocal(widget, widget->object->LocalPosition() + way, time).Ease(Ease::InOutBack);
}
Tween ExtensionMethods::moveLeft(const Ref<Widget>& widget, float offset, float time) {
  return Slide(widget, {-offset, 0, 0}, time);
}
Tween ExtensionMethods::moveRight(const Ref<Widget>& widget, float offset, float time) {
  return Slide(widget, {offset, 0, 0}, time);
}
Tween ExtensionMethods::moveUp(const Ref<Widget>& widget, float offset, float time) {
  // y grows downward, so up is negative.
  return Slide(widget, {0, -offset, 0}, time);
}
Tween ExtensionMethods::moveDown(const Ref<Widget>& widget, float offset, float time) {
  return Slide(widget, {0, offset, 0}, time);
}

bool ExtensionMethods::RectOverlaps(const Widget& a, const Widget& b) {
  const Rect &one = a.Area(), &other = b.Area();
  return one.x < other.Right() && other.x < one.Right() && one.y < other.Bottom() && other.y < one.Bottom();
}

static Box Including(const Box& box, const Box& more) { return box.Including(more.min).Including(more.max); }

Box ExtensionMethods::GetRendererBounds(const Object& root) {
  // Starts as a point at the object's own place, so the box reaches that place even when the model
  // lies elsewhere.
  Box bounds{root.Position(), root.Position()};
  if (const Ref<Model> model = root.Find<Model>()) bounds = Including(bounds, model->Bounds());
  for (const Object* child : root.Children()) bounds = Including(bounds, GetRendererBounds(*child));
  return bounds;
}

Box ExtensionMethods::GetColliderBounds(const Object& root) {
  Box bounds{root.Position(), root.Position()};
  if (const Ref<Collider> collider = root.Find<Collider>()) {
    const GroundBox& box = collider->Box();
    // The box can be turned, so any of its four corners may lie outermost. half.y runs along
    // forward, not upward, so no height is added.
    for (const float across : {-1.0f, 1.0f}) {
      for (const float along : {-1.0f, 1.0f}) {
        bounds = bounds.Including(box.center + box.right * (box.half.x * across) + box.forward * (box.half.y * along));
      }
    }
  }
  for (const Object* child : root.Children()) bounds = Including(bounds, GetColliderBounds(*child));
  return bounds;
}

void ExtensionMethods::SetLayerRecursive(const Object& root, uint32_t layers) {
  GameUtility::SetLayerRecursively(root, layers);
}

Tween ExtensionMethods::QuaternionTweenLocal(const Ref<Component>& what, Vec3 turn, float time) {
  // Adds the short difference to the present turn on each axis: from 350 to 10 the difference is
  // -340, shortened to 20, so the goal is 370.
  const Vec3 now = what->object->LocalTurn(), missing = turn - now;
  return Turn(what, now + Vec3{ShortAngle(missing.x), ShortAngle(missing.y), ShortAngle(missing.z)}, time);
}

void ExtensionMethod::ScrollRectSnapSmoothTween(Scroll& list, const Widget& child, float offset, float time) {
  // The snap position is negative for a child further down, so it is subtracted: for a child 200
  // units below the start and no offset, 0 - (-200) scrolls to 200.
  list.ScrollTo(offset - GameUtility::GetSnapToPositionToBringChildIntoView(list, child).y, time);
}

void TransformExtensions::ShakeObject(const Ref<Component>& what, float duration, float strength, int vibrato,
                                      float randomness) {
  // The shake runs around this place and ends there, overwriting moves that others make meanwhile.
  const Vec3 place = what->object->LocalPosition();
  // The number of legs: 10 a second for half a second make 5. At least 2 are needed to go out and
  // come back.
  const int ways = std::max(2, int(float(vibrato) * duration));
  Random& random = Engine::Get().random;
  std::vector<Vec3> turns{place};
  float angle = random.Float(0, 360);
  for (int i = 1; i < ways; ++i) {
    // Shrinks evenly: with 5 legs the points lie at 1, 0.8, 0.6 and 0.4 of the strength.
    const float reach = strength * (1 - float(i - 1) / float(ways));
    turns.push_back(place + Vec3{std::cos(Radians(angle)), std::sin(Radians(angle)), 0} * reach);
    angle += 180 + random.Float(-randomness, randomness);
  }
  turns.push_back(place);
  Animate(what, 0, float(ways), duration, [what, turns](float done) {
    // At the very end done equals the number of legs, where no further leg begins. The limit keeps
    // the last leg, whose end is the starting place.
    const size_t way = std::min(size_t(done), turns.size() - 2);
    what->object->SetLocalPosition(Lerp(turns[way], turns[way + 1], done - float(way)));
  }).Ease(Ease::Linear);
}

void UIExtension::SetAnchorPosition(Widget& widget, AnchorPosition position) {
  // Indexed by AnchorPosition, so both must keep the same order.
  static constexpr Vec2 anchors[] = {{0, 0}, {0.5f, 0}, {1, 0}, {0.5f, 0.5f}, {0, 1}, {0.5f, 1}, {1, 1}};
  SetAnchors(widget, anchors[size_t(position)]);
}

void TextExt::SetTextMinMaxWidth(Text& text, float least, float most) {
  text.SetSize({std::max(least, std::min(text.Wanted().x, most)), text.Size().y});
}
void TextExt::SetTextMinMaxHeight(Text& text, float least, float most) {
  text.SetSize({text.Size().x, std::max(least, std::min(text.Wanted().y, most))});
}

void SplineUtilityExt::UpdateSplineWithPoints(Spline& spline, std::span<const Ref<Component>> waypoints, Vec3 offset) {
  std::vector<Vec3> points;
  for (const Ref<Component>& waypoint : waypoints) points.push_back(waypoint->Position() + offset);
  spline = Spline(points);
}
