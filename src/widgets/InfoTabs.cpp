#include "widgets/InfoTabs.h"

#include "widgets/SmallWidgets.h"

Info_TopTwoButton::Info_TopTwoButton(std::string title_1, std::string title_2)
    : Column(16), titles{std::move(title_1), std::move(title_2)} {
  Stretch();
}

void Info_TopTwoButton::OnCreate() {
  const Ref<Row> row = Create<Row>(12);
  row->Stretch().SetSize({0, 92});
  for (size_t i = 0; i < buttons.size(); ++i) {
    buttons[i] = row->Create<Button>("row");
    buttons[i]->object->name = titles[i];
    buttons[i]->Grow();
    buttons[i]->Create<Text>(titles[i], 38)->Bold().Align(0.5f).Fill(12, 0, 12, 10);
    buttons[i]->onClick.Add(this, [this, tab = CurrentTabState(i)] {
      if (tab == selected) return;
      SetSelected(tab);
      OnStateChange.Raise(tab);
    });
  }
  panel_Tab_1 = Create<Column>(16);
  panel_Tab_2 = Create<Column>(16);
  for (const Ref<Column>& page : {panel_Tab_1, panel_Tab_2}) page->Stretch();
  SetSelected(selected);
}

Vec2 Info_TopTwoButton::Wanted() {
  const float first = panel_Tab_1->Wanted().y, second = panel_Tab_2->Wanted().y;
  const Vec2 wanted = Column::Wanted();
  return {wanted.x, wanted.y + std::max(first, second) - (selected == CurrentTabState::Tab_1 ? first : second)};
}

void Info_TopTwoButton::SetSelected(CurrentTabState tab) {
  selected = tab;
  panel_Tab_1->SetShown(tab == CurrentTabState::Tab_1);
  panel_Tab_2->SetShown(tab == CurrentTabState::Tab_2);
  for (size_t i = 0; i < buttons.size(); ++i) MarkAsChosen(*buttons[i], i == size_t(tab));
}

void Info_TopTwoButton::SetTitles(const std::string& title_1, const std::string& title_2) {
  constexpr float room = 440;
  for (const auto& [button, title] : {std::pair{buttons[0], title_1}, {buttons[1], title_2}}) {
    const Ref<Text> text = button->object->FindBelow<Text>();
    text->Set(title);
    FitText(text, 38, room);
  }
}
