#include "engine/Font.h"

#include <SDL_ttf.h>

#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Parallel.h"
#include "engine/Theme.h"
#include "engine/Time.h"

namespace {

bool IsFont(const std::string& file) {
  TTF_Font* font = TTF_OpenFont(file.c_str(), 12);
  if (font) TTF_CloseFont(font);
  return font != nullptr;
}

const char* FontFile(bool isBold) {
  static const std::array<std::string, 2> files = [] {
    const std::string folders[] = {"/usr/share/fonts/truetype/quicksand/", "/usr/share/fonts/quicksand/"};
    std::array<std::string, 2> found;
    for (const std::string& folder : folders) {
      const std::string medium = folder + "Quicksand-Medium.ttf", bold = folder + "Quicksand-Bold.ttf";
      if (IsFont(medium) && IsFont(bold)) found = {medium, bold};
    }
    std::error_code ignored;
    for (auto entry = std::filesystem::recursive_directory_iterator("/usr/share/fonts", ignored);
         found[0].empty() && entry != std::filesystem::recursive_directory_iterator(); entry.increment(ignored)) {
      if (entry->path().extension() == ".ttf" && IsFont(entry->path())) found = {entry->path(), entry->path()};
    }
    if (found[0].empty()) {
      LogError("no font was found: install the package fonts-quicksand");
    } else if (found[0].find("Quicksand") == std::string::npos) {
      LogWarning("the font Quicksand is missing or broken (package fonts-quicksand): {} stands in", found[0]);
    }
    return found;
  }();
  return files[isBold].c_str();
}

TTF_Font* FindFont(bool isBold, int pixels) {
  // Never destroyed: fonts are in use until the process ends.
  static auto& fonts = *new std::map<std::pair<bool, int>, TTF_Font*>;
  const auto [place, isNew] = fonts.try_emplace({isBold, pixels});
  if (isNew) {
    if (!TTF_WasInit()) TTF_Init();
    place->second = TTF_OpenFont(FontFile(isBold), pixels);
    if (place->second) TTF_SetFontHinting(place->second, TTF_HINTING_LIGHT_SUBPIXEL);
  }
  return place->second;
}

int Pixels(float size, float scale) { return std::max(6, int(std::lround(size * scale))); }

float Width(std::string_view text, bool isBold, int pixels) {
  TTF_Font* font = FindFont(isBold, pixels);
  int width = 0, height = 0;
  if (font) TTF_SizeUTF8(font, std::string(text).c_str(), &width, &height);
  return float(width);
}

Mask DrawLetters(const std::string& text, bool isBold, int pixels) {
  Mask mask;
  TTF_Font* font = FindFont(isBold, pixels);
  SDL_Surface* surface =
      font && !text.empty() ? TTF_RenderUTF8_Blended(font, text.c_str(), {255, 255, 255, 255}) : nullptr;
  if (!surface) return mask;
  mask = {surface->w, surface->h, {}};
  mask.cover.resize(size_t(mask.width) * size_t(mask.height));
  for (int y = 0; y < mask.height; ++y) {
    const uint32_t* row =
        reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) + y * surface->pitch);
    for (int x = 0; x < mask.width; ++x) mask.cover[size_t(y) * size_t(mask.width) + size_t(x)] = uint8_t(row[x] >> 24);
  }
  SDL_FreeSurface(surface);
  return mask;
}

__attribute__((optimize("O3"))) WIDE_CLONES void AddCover(uint8_t* to, const uint8_t* from, int count) {
  for (int i = 0; i < count; ++i) {
    const uint16_t more = uint16_t(from[i] * (255 - to[i]));
    // The same as more / 255, but quicker.
    to[i] = uint8_t(to[i] + (uint16_t(more + 1 + (more >> 8)) >> 8));
  }
}

// The letters made thicker by so many pixels on all sides, for an outline.
Mask Spread(const Mask& letters, int far) {
  if (letters.width == 0) return {};
  Mask wide{letters.width + 2 * far, letters.height + 2 * far, {}};
  wide.cover.resize(size_t(wide.width) * size_t(wide.height));
  // A thick outline needs more copies to look round.
  const int copies = std::clamp(3 * far, 8, 32);
  for (int i = 0; i < copies; ++i) {
    const float angle = float(i) * 2 * float(M_PI) / float(copies);
    const long left = far + std::lround(std::cos(angle) * float(far)),
               top = far + std::lround(std::sin(angle) * float(far));
    for (int y = 0; y < letters.height; ++y) {
      AddCover(&wide.cover[size_t(top + y) * size_t(wide.width) + size_t(left)],
               &letters.cover[size_t(y) * size_t(letters.width)], letters.width);
    }
  }
  return wide;
}

// Letters in one weight and size, or an outline that reaches so far around them. Drawn once and kept while they are in
// use.
const Mask& FindLetters(const std::string& text, bool isBold, int pixels, int around = 0) {
  struct Kept {
    Mask mask;
    uint64_t lastFrame;
  };
  static std::map<std::tuple<bool, int, int, std::string>, Kept> kept;
  static uint32_t made = 0;
  const uint64_t frame = Time::FrameNumber();
  const auto [place, isNew] = kept.try_emplace({isBold, pixels, around, text});
  Kept& found = place->second;
  found.lastFrame = frame;
  if (!isNew) return found.mask;
  found.mask = around > 0 ? Spread(FindLetters(text, isBold, pixels), around) : DrawLetters(text, isBold, pixels);
  found.mask.version = ++made;
  // Forgets letters that the last frames haven't used: all others may still be drawn.
  if (kept.size() > 1500) std::erase_if(kept, [&](const auto& entry) { return entry.second.lastFrame + 10 < frame; });
  return found.mask;
}

struct Run {
  std::string text, icon;
  Color color;
  float size;
  bool isBold;
  float lift;
};

Color NamedColor(std::string_view name, Color fallback) {
  static const std::map<std::string, Color, std::less<>> names = {{"red", Theme::Get("text bad")},
                                                                  {"green", Theme::Get("text good")},
                                                                  {"yellow", {255, 201, 69, 255}},
                                                                  {"white", {255, 255, 255, 255}},
                                                                  {"black", {49, 53, 74, 255}}};
  const auto found = names.find(name);
  return found != names.end() ? found->second : Color::Parse(name).value_or(fallback);
}

// Cuts the text at its marks.
std::vector<Run> ReadMarks(std::string_view text, const TextStyle& style) {
  struct Change {
    std::string mark;
    Run before;
  };
  std::vector<Run> runs;
  std::vector<Change> changes;
  Run now{{}, {}, style.color, style.size, style.isBold, 0};
  const auto flush = [&] {
    if (!now.text.empty()) runs.push_back(now);
    now.text.clear();
  };
  while (!text.empty()) {
    const size_t open = std::min(text.find('<'), text.size()), close = text.find('>', open);
    if (close == text.npos) {
      now.text += text;
      break;
    }
    const std::string_view inside = text.substr(open + 1, close - open - 1);
    const size_t equals = std::min(inside.find('='), inside.size());
    const std::string mark(inside.substr(0, equals)), value(inside.substr(std::min(equals + 1, inside.size())));
    now.text += text.substr(0, open);
    text.remove_prefix(close + 1);
    if (mark == "sprite" || mark == "icon") {
      flush();
      Run icon = now;
      icon.icon = mark == "icon" ? value : SpriteName(std::atoi(value.c_str()));
      runs.push_back(icon);
    } else if (mark.starts_with('/')) {
      for (size_t i = changes.size(); i-- > 0;) {
        if (changes[i].mark != mark.substr(1)) continue;
        flush();
        now = changes[i].before;
        changes.resize(i);
        break;
      }
    } else if (mark == "color" || mark == "size" || mark == "voffset" || mark == "b") {
      flush();
      changes.push_back({mark, now});
      const float number = std::strtof(value.c_str(), nullptr);
      if (mark == "color") now.color = NamedColor(value, now.color);
      if (mark == "size" && number > 0) now.size = value.ends_with('%') ? now.size * number / 100 : number;
      if (mark == "voffset") now.lift = number;
      if (mark == "b") now.isBold = true;
    } else {
      now.text += "<" + std::string(inside) + ">";
    }
  }
  flush();
  return runs;
}

constexpr float iconSize = 1.12f;
constexpr float leastSize = 28;
// A text may be larger than its room by this much and still fits.
constexpr float slack = 0.5f;

// As many whole characters as leave room for the dots.
std::string Shorten(std::string_view text, float room, bool isBold, int pixels) {
  std::string shorter;
  do {
    while (!text.empty() && (uint8_t(text.back()) & 0xC0) == 0x80) text.remove_suffix(1);
    if (!text.empty()) text.remove_suffix(1);
    shorter = std::string(text) + "…";
  } while (!text.empty() && Width(shorter, isBold, pixels) > room);
  return shorter;
}

// The letters of one run as they will be drawn, in units.
struct Letters {
  Letters(const Run& run, float shrink, float scale)
      : size(run.size * shrink), scale(scale), isBold(run.isBold), pixels(Pixels(size, scale)) {
    TTF_Font* font = FindFont(isBold, pixels);
    ascent = font ? float(TTF_FontAscent(font)) / scale : size;
    height = font ? float(TTF_FontHeight(font)) / scale : size;
  }
  float WidthOf(std::string_view text) const { return Width(text, isBold, pixels) / scale; }

  const float size, scale;
  const bool isBold;
  const int pixels;
  float ascent, height;
};

void SkipSpaces(std::string_view& text) { text.remove_prefix(std::min(text.find_first_not_of(' '), text.size())); }

// Fills lines with a layout's pieces, one run after the other, and then puts each line into its place.
template <class Piece>
struct Typesetter {
  struct Line {
    size_t first;
    float width = 0, ascent = 0, height = 0;
    bool isCut = false;
  };
  std::vector<Piece>& pieces;
  const TextStyle& style;
  const Vec2 room;
  const float scale, shrink;
  const bool cuts;
  const bool wraps = style.wraps && room.x > 0;
  std::vector<Line> lines{{0}};

  void AddIcon(const Run& icon, const Run* next) {
    const Letters letters(icon, shrink, scale);
    const float side = letters.size * iconSize;
    // The amount after an icon stays beside it.
    float needed = side;
    if (next && next->icon.empty() && lines.back().width > 0) {
      const std::string_view text = next->text;
      const size_t word = std::min(text.find_first_not_of(' '), text.size());
      needed = side * 1.08f + letters.WidthOf(text.substr(0, text.find_first_of(" \n", word)));
    }
    if (wraps && !Takes(needed)) BreakLine();
    Put(icon, letters, {}, side * 1.08f);
  }

  void AddText(const Run& run, bool isLast) {
    const Letters letters(run, shrink, scale);
    std::string_view rest = run.text;
    while (!rest.empty()) {
      if (rest[0] == '\n') {
        BreakLine();
        rest.remove_prefix(1);
        continue;
      }
      const auto [end, width] = TakeWords(rest, letters, isLast);
      if (wraps && lines.back().width > 0 && !Takes(width)) {
        BreakLine();
        SkipSpaces(rest);
        continue;
      }
      const std::string_view words = rest.substr(0, end);
      rest.remove_prefix(end);
      if (cuts && !Takes(width)) {
        Cut(run, letters, words);
        continue;
      }
      Put(run, letters, std::string(words), width);
      if (!rest.starts_with(' ')) continue;
      SkipSpaces(rest);
      if (!rest.empty()) BreakLine();
    }
  }

  Vec2 Measure() {
    Vec2 size;
    for (Line& line : lines) {
      if (line.height == 0 && lines.size() > 1) line.height = style.size * shrink * 1.25f;
      size.x = std::max(size.x, line.width);
      size.y += line.height;
    }
    return size;
  }

  void Align(Vec2 given, float top) {
    for (size_t i = 0; i < lines.size(); ++i) {
      const size_t end = i + 1 < lines.size() ? lines[i + 1].first : pieces.size();
      for (size_t j = lines[i].first; j < end; ++j) {
        pieces[j].x += (given.x - lines[i].width) * style.align.x;
        pieces[j].y = top + lines[i].ascent - pieces[j].y;
      }
      top += lines[i].height;
    }
  }

 private:
  bool Takes(float width) const { return lines.back().width + width <= room.x; }
  void BreakLine() { lines.push_back({pieces.size()}); }

  void Put(const Run& run, const Letters& letters, std::string text, float width) {
    Line& line = lines.back();
    pieces.push_back(
        {std::move(text), run.icon, run.color, letters.size, run.isBold, line.width, letters.ascent - run.lift});
    line.width += width;
    line.ascent = std::max(line.ascent, letters.ascent);
    line.height = std::max(line.height, letters.height);
  }

  // How much of the text goes onto this line, and how wide that is: as many whole words as there is room for, but at
  // least one on an empty line.
  std::pair<size_t, float> TakeWords(std::string_view text, const Letters& letters, bool isLast) const {
    size_t end = std::min(text.find('\n'), text.size());
    float width = letters.WidthOf(text.substr(0, end));
    if (!wraps) return {end, width};
    while (!Takes(width)) {
      const size_t space = text.rfind(' ', end - 1);
      if (space == text.npos || space == 0) break;
      end = space;
      width = letters.WidthOf(text.substr(0, end));
    }
    const size_t earlier = isLast ? KeepCompany(text, end, letters) : end;
    return {earlier, earlier < end ? letters.WidthOf(text.substr(0, earlier)) : width};
  }

  // No word stands alone on the last line: the one before it moves there, too. Words that a line break can't part
  // aren't alone.
  size_t KeepCompany(std::string_view text, size_t end, const Letters& letters) const {
    if (end >= text.size() || text[end] != ' ') return end;
    const size_t before = text.rfind(' ', end - 1);
    const bool isAlone = before != text.npos && before > 0 && text.find_first_of(" \n", end + 1) == text.npos &&
                         text.find("\u00a0", end) == text.npos;
    return isAlone && letters.WidthOf(text.substr(before + 1)) <= room.x ? before : end;
  }

  void Cut(const Run& run, const Letters& letters, std::string_view words) {
    if (std::exchange(lines.back().isCut, true)) return;
    const float left = (room.x - lines.back().width) * scale;
    std::string shorter = Shorten(words, left, letters.isBold, letters.pixels);
    const float width = letters.WidthOf(shorter);
    Put(run, letters, std::move(shorter), width);
  }
};

}  // namespace

float TextWidth(std::string_view text, float size, bool isBold) { return Width(text, isBold, Pixels(size, 1)); }

void TextLayout::Set(const std::string& wanted, const TextStyle& wantedStyle, Vec2 wantedRoom, float wantedScale) {
  if (wanted == text && wantedStyle == style && wantedRoom == room && wantedScale == scale) return;
  text = wanted;
  style = wantedStyle;
  room = wantedRoom;
  scale = wantedScale;
  // Smaller letters rather than cut ones, as long as they can be read. A size below 0 must not shrink for ever.
  const float least = std::clamp(leastSize / style.size, 0.01f, 1.0f);
  float shrink = 1;
  while (!LayOut(shrink, false) && shrink > least) shrink = std::max(least, shrink * 0.94f);
  if (size.x > room.x + slack && room.x > 0 && !style.wraps) LayOut(shrink, true);
}

// False when it doesn't fit. Lines that are cut end in dots.
bool TextLayout::LayOut(float shrink, bool cuts) {
  pieces.clear();
  Typesetter lines{pieces, style, room, scale, shrink, cuts};
  const std::vector<Run> runs = ReadMarks(text, style);
  for (size_t i = 0; i < runs.size(); ++i) {
    const Run* next = i + 1 < runs.size() ? &runs[i + 1] : nullptr;
    runs[i].icon.empty() ? lines.AddText(runs[i], !next) : lines.AddIcon(runs[i], next);
  }
  size = lines.Measure();
  const Vec2 given{room.x > 0 ? room.x : size.x, room.y > 0 ? room.y : size.y};
  lines.Align(given, (given.y - size.y) * style.align.y);
  return size.x <= given.x + slack && size.y <= given.y * (style.wraps ? 1 : 1.35f) + slack;
}

void TextLayout::Draw(Canvas& canvas, const Rect& area, float zoom) const {
  const float stretch = zoom / scale;
  // White words stand on any colour: a thin dark edge makes them readable on light ones, too.
  const bool hasEdge = style.outline == 0 && style.color == Theme::Get("text light");
  const Color edge = hasEdge ? Theme::Get("text edge") : style.outlineColor;
  for (const Piece& piece : pieces) {
    const float x = area.x + piece.x * zoom, y = area.y + piece.y * zoom;
    if (!piece.icon.empty()) {
      const float side = piece.size * iconSize;
      const Picture& icon = FindIcon(piece.icon, Pixels(side, scale));
      // Beside capitals and digits, which stand on the line and are 0.7 high.
      const float top = y + (piece.size * 0.68f - side / 2) * zoom;
      canvas.DrawPicture(icon, {x, top, float(icon.width) * stretch, float(icon.height) * stretch});
      continue;
    }
    const Mask& letters = FindLetters(piece.text, piece.isBold, Pixels(piece.size, scale));
    const Rect place{x, y, float(letters.width) * stretch, float(letters.height) * stretch};
    const float outline = hasEdge ? std::max(1.0f, 0.045f * piece.size * scale) : style.outline * scale;
    if (const int far = int(std::lround(outline)); far > 0) {
      const Mask& around = FindLetters(piece.text, piece.isBold, Pixels(piece.size, scale), far);
      canvas.DrawMask(around, place.Inset(-float(far) * stretch), edge);
    }
    canvas.DrawMask(letters, place, piece.color);
  }
}

const Picture& FindIcon(const std::string& name, int pixels) {
  static std::map<std::pair<std::string, int>, Picture> icons;
  const auto [place, isNew] = icons.try_emplace({name, pixels});
  // An icon that can't be read is logged once, not for every size.
  static std::set<std::string> broken;
  if (isNew && !broken.contains(name)) {
    place->second = Picture::Load(Content::Folder() / "icons" / (name + ".svg"), pixels, pixels);
    if (place->second.width == 0) broken.insert(name);
  }
  return place->second;
}

const std::string& SpriteName(int number) {
  static const std::map<int, std::string> names = {{0, "gem"},   {1, "cash"},      {2, "ticket"}, {3, "ticket"},
                                                   {4, "video"}, {5, "video"},     {6, "cash"},   {8, "biz"},
                                                   {16, "biz"},  {21, "moonstone"}};
  const auto found = names.find(number);
  return found != names.end() ? found->second : names.at(1);
}
