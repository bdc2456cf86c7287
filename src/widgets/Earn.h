#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Component.h"

// What a thing of the town has earned: the player has it at once, with the multiplier that counts everywhere, and sees
// it rise there.
void Earn(const Ref<Component>& where, const IdleCurrency& amount, GameCurrencyChangeId source);

// A reward, wherever it comes from: the player has it at once, and a pile of it flies to its counter.
void Award(Currency currency, const IdleCurrency& amount, GameCurrencyChangeId source);

// For trucks, plants and cleaners of the old town, which count with that multiplier already before they call `Earn`:
// while income is doubled, theirs is worth four times as much.
IdleCurrency WithGlobalMultiplier(const IdleCurrency& amount);
