#pragma once

#include "engine/Animator.h"
#include "engine/Log.h"
#include "engine/Spline.h"
#include "engine/Widget.h"

// What the game often does with things of the engine. Turns are in degrees, times in seconds of the game.
struct ExtensionMethods {
  // Puts an object into the middle of the world, unturned and as large as it was made.
  static void ResetTransformation(Object& object);

  // A half is rounded to the even number beside it.
  static Vec3 Round(Vec3 vector, int decimalPlaces = 2);
  // The position of s between a1 and a2, as the same position between b1 and b2; not clamped.
  static float Map(float s, float a1, float a2, float b1, float b2) { return (s - a1) * (b2 - b1) / (a2 - a1) + b1; }
  static Vec3 Average(std::span<const Vec3> points);
  // Each point becomes the middle of those around it, so many in all; those near the ends stay.
  static std::vector<Vec3> SimpleMovingAverage(std::vector<Vec3> points, int size);
  // The least x and y of all, with the first one's z. Throws when there is none.
  static Vec3 Min(std::span<const Vec3> points);
  static Vec3 ClampPosition(Vec3 position, Vec3 least, Vec3 most);

  // Slides a widget so many units away, with a little swing at both ends.
  static Tween moveLeft(const Ref<Widget>& widget, float offset, float time);
  static Tween moveRight(const Ref<Widget>& widget, float offset, float time);
  static Tween moveUp(const Ref<Widget>& widget, float offset, float time);
  static Tween moveDown(const Ref<Widget>& widget, float offset, float time);
  // Touching edges don't count.
  static bool RectOverlaps(const Widget& a, const Widget& b);

  // All components of one type in this object and below it, parents before children.
  template <class T>
  static std::vector<Ref<T>> RecursiveFind(const Object& root) {
    return root.FindAllBelow<T>();
  }
  static std::vector<Ref<Model>> RecursiveFindRenderers(const Object& root) { return RecursiveFind<Model>(root); }
  // The room that all models, or all colliders, of the tree take up. A thing without one counts with its place.
  static Box GetRendererBounds(const Object& root);
  static Box GetColliderBounds(const Object& root);
  static void SetLayerRecursive(const Object& root, uint32_t layers);

  // 0 when there is no such clip.
  static float GetClipTime(const std::string& clip, const Animator& animator) { return animator.Length(clip); }
  // Turns it the shorter way round.
  static Tween QuaternionTweenLocal(const Ref<Component>& what, Vec3 turn, float time);
};

// Brings a child to the start of its list, or so many units before it.
struct ExtensionMethod {
  static void ScrollRectSnap(Scroll& list, const Widget& child, float offset = 0) {
    ScrollRectSnapSmoothTween(list, child, offset, 0);
  }
  static void ScrollRectSnapSmoothTween(Scroll& list, const Widget& child, float offset, float time);
};

struct TransformExtensions {
  // To and fro so many times a second, less and less. The randomness says by how many degrees a way back misses the way
  // there.
  static void ShakeObject(const Ref<Component>& what, float duration, float strength, int vibrato, float randomness);
};

enum class AnchorPosition { TopLeft, TopCenter, TopRight, Center, BottomLeft, BottomCenter, BottomRight };

struct UIExtension {
  static void SetAnchors(Widget& widget, Vec2 anchor) { widget.At(anchor, {}, widget.Size()); }
  static void SetAnchorPosition(Widget& widget, AnchorPosition position);
};

struct TextExt {
  // As wide, or as high, as the text needs, within these bounds.
  static void SetTextMinMaxWidth(Text& text, float least, float most);
  static void SetTextMinMaxHeight(Text& text, float least, float most);
};

struct SplineUtilityExt {
  // Lets the spline run through the places of these components.
  static void UpdateSplineWithPoints(Spline& spline, std::span<const Ref<Component>> waypoints, Vec3 offset = {});
};

// These two let others find an animator, or any component of an object, by an id of its own.
struct AnimatorGetter : Component {
  AnimatorGetter(std::string id, Ref<Animator> animator) : animatorGetterId(std::move(id)), animator(animator) {}
  Ref<Animator> GetAnimator() const { return animator; }
  const std::string animatorGetterId;
  const Ref<Animator> animator;
};
struct ComponentGetter : Component {
  ComponentGetter(std::string id, Ref<Object> contextObj) : componentID(std::move(id)), contextObj(contextObj) {}
  // Empty, with an error logged, when the object has none.
  template <class T>
  Ref<T> GetComponentWithID() const {
    const Ref<T> found = contextObj ? contextObj->Find<T>() : Ref<T>();
    if (!found) LogError("Id Not found for animator Get - id is -> {}", componentID);
    return found;
  }
  const std::string componentID;
  const Ref<Object> contextObj;
};

struct RemoveNullFromList {
  // Removes references to what is gone.
  template <class T>
  static void RemoveEmpty(std::vector<Ref<T>>& list) {
    std::erase_if(list, [](const Ref<T>& one) { return !one; });
  }
};
