#include "engine/Theme.h"

#include "engine/Content.h"
#include "engine/Log.h"

namespace {

struct Values {
  std::map<std::string, std::string> colors;
  std::map<std::string, float> sizes;
  FIELDS(colors, sizes)
};

struct Loaded {
  std::map<std::string, Color, std::less<>> colors;
  std::map<std::string, float, std::less<>> sizes;

  // False when the file is missing or broken, which was told already.
  bool isWhole;

  Loaded() {
    Values values;
    isWhole = Content::Load(values, "theme");
    for (const auto& [name, text] : values.colors) {
      const std::optional<Color> color = Color::Parse(text);
      if (!color) LogError("theme.json: {}: {} is no colour", name, text);
      colors[name] = color.value_or(Color{255, 0, 170, 255});
    }
    sizes.insert(values.sizes.begin(), values.sizes.end());
  }
};

Loaded& Get() {
  static Loaded loaded;
  return loaded;
}

template <class Map, class Value>
Value Find(Map& map, std::string_view name, Value fallback) {
  const auto found = map.find(name);
  if (found != map.end()) return found->second;
  if (::Get().isWhole) LogError("theme.json has no {}", name);
  return map.emplace(name, fallback).first->second;
}

}  // namespace

Color Theme::Get(std::string_view name) { return Find(::Get().colors, name, Color{255, 0, 170, 255}); }
Color Theme::Edge(std::string_view name) {
  return Get(name == "panel" || name == "row" ? "panel edge" : std::string(name) + " dark");
}
float Theme::Size(std::string_view name) { return Find(::Get().sizes, name, 32.0f); }
