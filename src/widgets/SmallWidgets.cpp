#include "widgets/SmallWidgets.h"

#include "engine/Texts.h"
#include "widgets/WindowFrame.h"

void FitText(const Ref<Text>& text, float size, float room) {
  text->style.size = size;
  text->style.size *= std::min(1.0f, room / text->Wanted().x);
  // Letters are whole pixels wide, so they may be a little too wide still.
  while (text->style.size > 1 && text->Wanted().x > room) text->style.size *= 0.96f;
}

void MarkAsChosen(Surface& tab, bool isChosen) {
  tab.Paint(isChosen ? "panel" : "row").Border(isChosen ? 7 : 0, Theme::Get("header"));
}

void ShowNextTime(Widget& part, bool isWanted) {
  if (!part.object->FindAbove<WindowFrame>()->IsVisible()) part.SetShown(isWanted);
}

void AddShowMe(const Ref<InfoRow>& row, const std::string& name, std::function<void()> lead) {
  const Ref<Button> button = row->actions->Create<Button>("blue");
  button->object->name = name;
  button->SetSize({226, 100});
  button->AddLabel(Tr("common", "show_me"), 38);
  button->onClick.Add(row.Get(), std::move(lead));
}
