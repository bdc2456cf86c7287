#pragma once

#include "engine/Canvas.h"

// Texts as the player sees them. Marks inside change what follows: <sprite=1> or <icon=cash> puts an icon,
// <color=#FF8800>, <size=80%>, <size=40>, <voffset=4>, <b>, each ended by </color> and so on. A lone end does nothing.
struct TextStyle {
  // In units; bold is the weight of titles.
  float size = 36;
  Color color;
  bool isBold = false;
  // 0 left or top, 0.5 middle, 1 right or bottom.
  Vec2 align{0, 0.5f};
  // Breaks lines that are too long; otherwise the whole text gets smaller until it fits, and what still doesn't ends in
  // dots.
  bool wraps = false;
  // How wide the edge around the letters is, for texts over the world. White letters have a thin one anyway.
  float outline = 0;
  Color outlineColor{63, 69, 96, 255};
  bool operator==(const TextStyle&) const = default;
};

// A text with its lines laid out, kept as long as it doesn't change.
class TextLayout {
 public:
  // Width and height in units; 0 leaves them open. The scale is pixels to a unit.
  void Set(const std::string& text, const TextStyle& style, Vec2 room, float scale);
  Vec2 Size() const { return size; }
  // Into the area, which may be scaled against the size for which it was laid out.
  void Draw(Canvas& canvas, const Rect& area, float zoom) const;

 private:
  struct Piece {
    std::string text;
    std::string icon;
    Color color;
    float size;
    bool isBold;
    float x, y;
  };
  bool LayOut(float shrink, bool cuts);

  std::string text;
  TextStyle style;
  Vec2 room, size;
  float scale = 0;
  std::vector<Piece> pieces;
};

// How wide a plain text is, in units.
float TextWidth(std::string_view text, float size, bool isBold);

// The icon by its name in content/icons, as large as asked; drawn once for each size.
const Picture& FindIcon(const std::string& name, int pixels);
// The name behind <sprite=N>.
const std::string& SpriteName(int number);
