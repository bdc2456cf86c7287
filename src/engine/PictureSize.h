#pragma once

#include "engine/Math.h"

// How large a PNG or JPEG says it is, before anybody makes room for it; nothing for all else.
Vec2 PictureSize(std::string_view data);
