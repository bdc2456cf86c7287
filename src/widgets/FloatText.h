#pragma once

#include "engine/Widget.h"

struct FloatLook {
  float scale = 1;
  // Until it fades.
  float seconds = 0.9f;
  // The room over things of the world; longer texts are written smaller.
  float width = 320;
  // Of the bubble around a text at a widget; over things of the world there is none.
  Color bubble = Theme::Get("red");
};

// A short text that pops up, rises and fades: over a thing of the world what it has just earned, at a button why it did
// nothing. A new one at a widget takes the place of the one before it. Nothing is made for places that aren't on the
// screen; then the result is null.
Ref<Widget> FloatText(const Ref<Component>& where, const std::string& text, const FloatLook& look = {});
