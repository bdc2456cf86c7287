#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Component.h"

// What a thing of the town has earned, but for the multiplier that counts everywhere: the player has it at once, and
// sees it rise there.
void Earn(const Ref<Component>& where, const IdleCurrency& amount, GameCurrencyChangeId source);
