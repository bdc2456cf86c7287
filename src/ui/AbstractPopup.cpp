#include "ui/AbstractPopup.h"

void AbstractPopup::Display() {
  SetActive(true);
  block.emplace();
  onDisplay.Raise();
  Come([this] {
    block.reset();
    onDisplayed.Raise();
  });
}

void AbstractPopup::Hide() {
  const bool isLeaving = Leave([this] {
    SetActive(false);
    block.reset();
    const Ref<AbstractPopup> self = this;
    onClosed.Raise();
    if (self) Destroy();
  });
  if (!isLeaving) return;
  block.emplace();
  onClose.Raise();
}

void GeneralPopupWithDynamicText::Fill() {
  const Ref<Column> margin = window->content->Create<Column>(0, Vec2{36, 16});
  margin->Stretch();
  margin->Create<Text>(message, Theme::Size("label"))->Align(0.5f).Wrap().SetSize({830, 0});
  for (const ButtonAction& choice : buttons) {
    const Ref<Button> button = window->content->Create<Button>(choice.color);
    button->object->name = choice.buttonName;
    button->SetSize({900, 120});
    button->AddLabel(choice.buttonName);
    button->onClick.Add(this, [this, action = choice.action] {
      Hide();
      if (action) action();
    });
  }
}
