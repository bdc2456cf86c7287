#pragma once

#include "engine/Widget.h"

// The key Escape taps this button, as long as nothing covers it.
void TapByEscape(const Ref<Button>& button);
