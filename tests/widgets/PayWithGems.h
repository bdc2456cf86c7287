#pragma once

#include "engine/Engine.h"
#include "widgets/SpendButton.h"

// As a player does who means it: the button asks first.
inline void PayWithGems(const Ref<StoreBaseButton>& button) {
  button->Click();
  Engine::Get().RunFor(1.1f);
  button->Click();
}
