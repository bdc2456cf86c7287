#include "engine/PictureSize.h"

Vec2 PictureSize(std::string_view data) {
  const auto number = [data](size_t at, int bytes) {
    uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value = value << 8 | uint8_t(data[at + size_t(i)]);
    return value;
  };
  if (data.starts_with("\x89PNG\r\n\x1a\n") && data.size() > 24) return {float(number(16, 4)), float(number(20, 4))};
  if (!data.starts_with("\xff\xd8")) return {};
  for (size_t at = 2; at + 9 < data.size() && uint8_t(data[at]) == 0xff; at += 2 + number(at + 2, 2)) {
    const uint8_t kind = uint8_t(data[at + 1]);
    const bool isFrame = kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc;
    if (isFrame) return {float(number(at + 7, 2)), float(number(at + 5, 2))};
  }
  return {};
}
