#include "engine/EscapeKey.h"

#include "engine/Input.h"

static Routine Listen(Ref<Button> button) {
  for (;;) {
    co_await NextFrame();
    const std::vector<std::string>& keys = Input::Keys();
    const bool isPressed = std::ranges::find(keys, "Escape") != keys.end();
    if (isPressed && Ui::At(button->Area().Center()) == button) button->Click();
  }
}

void TapByEscape(const Ref<Button>& button) { button->Start(Listen(button)); }
