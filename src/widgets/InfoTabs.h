#pragma once

#include "engine/Enum.h"
#include "widgets/WindowFrame.h"

ENUM(CurrentTabState, Tab_1, Tab_2)

// Two pages of a panel, one of which shows, under a button each.
class Info_TopTwoButton : public Column {
 public:
  Info_TopTwoButton(std::string title_1, std::string title_2);
  void OnCreate() override;
  // As tall as the taller page, so that the buttons stay under the finger.
  Vec2 Wanted() override;
  // Doesn't raise `OnStateChange`.
  void SetSelected(CurrentTabState tab);
  // For titles that change, as they say what a choice does.
  void SetTitles(const std::string& title_1, const std::string& title_2);
  CurrentTabState currentTabState() const { return selected; }
  // The player has chosen the other one.
  Event<CurrentTabState> OnStateChange;

  // What stands on the pages.
  Ref<Column> panel_Tab_1, panel_Tab_2;

 private:
  std::array<std::string, 2> titles;
  std::array<Ref<Button>, 2> buttons;
  CurrentTabState selected = CurrentTabState::Tab_1;
};
