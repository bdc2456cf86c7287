/*
 * Bodies of the small helpers for dates, texts, letters, colliders and widgets. Case is changed
 * and compared byte by byte through Upper, so letters of several bytes aren't treated as one. The
 * setters for a single axis read the other from the widget and pass both on to
 * SetAnchoredPosition, which keeps z.
 */
#include "toolbox/GameUtility.h"

#include "engine/Collider.h"
#include "engine/Format.h"
#include "engine/Screen.h"
#include "engine/Widget.h"
#include "save/DateTime.h"

int GameUtility::GetCalenderDaysDifference(double next, double previous) {
  return DateTime(next).Day() - DateTime(previous).Day();
}

std::string GameUtility::ToPercentage(double value) { return Format(value, "0.##") + "%"; }

// The cast matters: std::toupper is undefined for negative values other than EOF, which a plain
// char can hold.
static char Upper(char c) { return char(std::toupper(uint8_t(c))); }

std::string GameUtility::FirstCharToUpper(std::string text) {
  if (text.empty()) throw std::invalid_argument("input cannot be empty");
  text[0] = Upper(text[0]);
  return text;
}

std::string GameUtility::TitleCase(std::string text) {
  if (text.empty()) throw std::invalid_argument("input cannot be empty");
  char before = ' ';
  for (char& c : text) {
    // Only a space or hyphen starts a new word, so the s in "orvo's" stays small.
    const bool isFirst = before == ' ' || before == '-';
    before = c;
    c = isFirst ? Upper(c) : char(std::tolower(uint8_t(c)));
  }
  return text;
}

bool GameUtility::EndsWithIgnoreCase(std::string_view text, std::string_view suffix) {
  // The length is checked first, or the backward comparison could run past the start of a shorter
  // text.
  return text.size() >= suffix.size() &&
         std::equal(suffix.rbegin(), suffix.rend(), text.rbegin(), [](char a, char b) { return Upper(a) == Upper(b); });
}

std::optional<std::string> GameUtility::RemoveSuffix(std::string_view text, std::string_view suffix, bool ignoreCase) {
  // An empty suffix fits, and leaves the text whole.
  if (text.empty() || !(ignoreCase ? EndsWithIgnoreCase(text, suffix) : text.ends_with(suffix))) return {};
  return std::string(text.substr(0, text.size() - suffix.size()));
}

int GameUtility::GetIndexOfAlphabet(char letter) {
  const char upper = Upper(letter);
  if (upper < 'A' || upper > 'Z') throw std::out_of_range(fmt::format("'{}' is no letter", letter));
  // Counts from 1, unlike GetAlphabetAtIndex: C gives 3, but index 3 gives D.
  return upper - 'A' + 1;
}

// Only capitals in the excluded text have an effect, since only capitals are drawn from.
char GameUtility::RandomExcept(std::string_view excluded) {
  std::string left(Alphabets);
  std::erase_if(left, [&](char letter) { return excluded.find(letter) != excluded.npos; });
  return Random(left);
}

void GameUtility::SetLayerRecursively(const Object& object, uint32_t layers) {
  for (const Ref<Collider>& collider : object.FindAllBelow<Collider>()) collider->layers = layers;
}

void GameUtility::SetAnchoredPosition(const Widget& widget, Vec2 position) {
  widget.object->SetLocalPosition(CastV3(position, widget.object->LocalPosition().z));
}
void GameUtility::SetXAnchoredPosition(const Widget& widget, float x) {
  SetAnchoredPosition(widget, {x, widget.object->LocalPosition().y});
}
void GameUtility::SetYAnchoredPosition(const Widget& widget, float y) {
  SetAnchoredPosition(widget, {widget.object->LocalPosition().x, y});
}

Vec2 GameUtility::GetSnapToPositionToBringChildIntoView(const Scroll& list, const Widget& child) {
  // Comes before the areas are read, so that they reflect the present layout.
  Ui::Layout();
  const Rect& content = Widget::Of(*list.object->Children().at(0))->Area();
  // Areas are in pixels, and the zoom turns them into units: content at 100 and child at 300 with
  // zoom 2 give -100.
  return {(content.x - child.Area().x) / list.Zoom(), (content.y - child.Area().y) / list.Zoom()};
}

Rect GameUtility::RectTransformToScreenSpace(const Widget& widget) { return widget.Area(); }

float GameUtility::GetTextWidth(const Text& like, std::string_view words) {
  return TextWidth(words, like.style.size, like.style.isBold);
}

bool GameUtility::IsNotch() { return Screen::SafeArea().height != float(Screen::Height()); }
