#pragma once

#include "engine/Widget.h"

// For what can't be taken back. The first tap puts the question on the button, and a second one within four seconds
// runs the action, unless it follows at once. While nothing would be lost, the first tap runs it.
void AskTwice(const Ref<Button>& button, const Ref<Text>& label, const std::string& question,
              std::function<bool()> isAnythingLost, std::function<void()> action);
