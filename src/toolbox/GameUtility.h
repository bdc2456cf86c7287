#pragma once

#include "core/TimeSpans.h"
#include "engine/Engine.h"
#include "engine/Record.h"

class Scroll;
class Text;
class Widget;

// Hands out the elements of a sequence in turn, without end.
template <class T>
class CircularArray {
 public:
  explicit CircularArray(std::vector<T> array) : array(std::move(array)) {}
  // Both throw when there is none.
  const T& Next() {
    index = index + 1 < int(array.size()) ? index + 1 : 0;
    return array.at(size_t(index));
  }
  const T& Previous() {
    index = index > 0 ? index - 1 : int(array.size()) - 1;
    return array.at(size_t(index));
  }

 private:
  std::vector<T> array;
  int index = -1;
};

// Small jobs that come up everywhere. Times are in seconds; dates are seconds since 1970.
struct GameUtility : TimeSpans {
  // Midnights of the player's calendar between two moments.
  static int GetCalenderDaysDifference(double next, double previous);
  static int GetCalenderDaysDifferencePositiveOnly(double next, double previous) {
    return std::max(0, GetCalenderDaysDifference(next, previous));
  }

  // "12.35%": the number itself with two places at most.
  static std::string ToPercentage(double value);

  // A list as JSON, the way tools expect it: {"Items":[…]}.
  struct JSONHelper {
    template <class T>
    struct Wrapper {
      std::vector<T> Items;
      FIELDS(Items)
    };
    template <class T>
    static std::string ToJson(std::vector<T> items, bool prettyPrint = false) {
      return ToJsonText(Wrapper<T>{std::move(items)}, {prettyPrint ? 2 : 0});
    }
    // A broken text throws.
    template <class T>
    static std::vector<T> FromJson(std::string_view json) {
      Wrapper<T> read;
      ::FromJson(read, ParseJson(json, "a list"), "a list");
      return read.Items;
    }
  };

  // "orvo's house" becomes "Orvo's house", and "Orvo's House". An empty text throws.
  static std::string FirstCharToUpper(std::string text);
  static std::string TitleCase(std::string text);
  static bool EndsWithIgnoreCase(std::string_view text, std::string_view suffix);
  // The text without the suffix; nothing when the text is empty or ends in another way.
  static std::optional<std::string> RemoveSuffix(std::string_view text, std::string_view suffix,
                                                 bool ignoreCase = false);
  static constexpr std::string_view Alphabets = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
  // A and a are 1.
  static int GetIndexOfAlphabet(char letter);
  // 0 is A.
  static char GetAlphabetAtIndex(int index) { return std::string(Alphabets).at(size_t(index)); }
  // Any capital letter but these. Throws when none is left.
  static char RandomExcept(std::string_view excluded);

  template <class List>
  static auto& Random(List& items) {
    return Engine::Get().random.Pick(items);
  }
  static int Random01() { return Engine::Get().random.Int(0, 2); }
  // True in so many of a hundred cases.
  static bool RandomBools(float percentage = 50) { return Engine::Get().random.Float(0, 100) <= percentage; }
  template <class T>
  static void Shuffle(std::vector<T>& items) {
    Engine::Get().random.Shuffle(items);
  }

  // Together these two use a list as a queue.
  template <class T>
  static void AddToLastInList(std::vector<T>& list, T item) {
    list.push_back(std::move(item));
  }
  template <class T>
  static T RemoveFirstInList(std::vector<T>& list) {
    T first = list.at(0);
    list.erase(list.begin());
    return first;
  }
  // Copies so many elements from "start" on; throws when there aren't that many.
  template <class T>
  static std::vector<T> TakeFrom(const std::vector<T>& list, size_t start, size_t length) {
    if (start > list.size() || length > list.size() - start) throw std::out_of_range("there aren't that many");
    return {list.begin() + ptrdiff_t(start), list.begin() + ptrdiff_t(start + length)};
  }
  // Whether all bits of the flag are set.
  template <class E>
  static bool Has(E value, E flag) {
    return (int(value) & int(flag)) == int(flag);
  }

  // If t is below 0 or above 1, the result lies beyond a or b.
  static int64_t Lerp(int64_t a, int64_t b, float t) { return int64_t(double(a) + double(b - a) * double(t)); }
  static float LerpWithoutClamp(float a, float b, float t) { return ::Lerp(a, b, t); }
  static Vec3 CastV3(Vec2 v, float z = 0) { return {v.x, v.y, z}; }
  static Vec3 CastV3(Vec3 v, float z) { return {v.x, v.y, z}; }
  static Vec2 SetX(Vec2 v, float x) { return {x, v.y}; }
  static Vec2 SetY(Vec2 v, float y) { return {v.x, y}; }
  // How long the straight way there takes.
  static float CalculateTime(const Component& from, Vec3 to, float timePerUnit) {
    return (to - from.Position()).Length() * timePerUnit;
  }

  // These take objects and components alike.
  template <class T>
  static void SetActive(const Ref<T>& thing) {
    thing->Show();
  }
  template <class T>
  static void SetDeActive(const Ref<T>& thing) {
    thing->Hide();
  }
  template <class Wanted, class T>
  static Ref<Wanted> GetORAddComponent(const Ref<T>& thing) {
    const Ref<Wanted> found = thing->template Find<Wanted>();
    return found ? found : thing->template Add<Wanted>();
  }
  static void DestroyGameObject(Object& object) { object.Destroy(); }
  static void DeleteAllChild(Object& object) { object.DestroyChildren(); }
  // Puts all colliders of the object on these layers, by which searches choose what they find.
  static void SetLayerRecursively(const Object& object, uint32_t layers);

  // Moves a widget on from its place, x to the right and y down, in units.
  static void SetAnchoredPosition(const Widget& widget, Vec2 position);
  static void SetXAnchoredPosition(const Widget& widget, float x);
  static void SetYAnchoredPosition(const Widget& widget, float y);
  // Where a list's content must stand to show this child at its start.
  static Vec2 GetSnapToPositionToBringChildIntoView(const Scroll& list, const Widget& child);
  // In pixels.
  static Rect RectTransformToScreenSpace(const Widget& widget);
  // As wide as these words would be in this text, in units.
  static float GetTextWidth(const Text& like, std::string_view words);
  // Whether something covers the upper or lower edge of the screen.
  static bool IsNotch();
};
