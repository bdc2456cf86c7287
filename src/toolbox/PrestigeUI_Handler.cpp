/*
 * Builds the window for a finished chapter and decides when it opens. CheckAndEnablePrestugeUI
 * asks PrestigeHandler, then EnableFirstPanle replaces the window that open refers to. The button
 * in it leads on to DoPrestige.
 */
#include "toolbox/PrestigeUI_Handler.h"

#include "economy/DataStructure.h"
#include "engine/PerGame.h"
#include "progression/PrestigeHandler.h"
#include "ui/UIHandler.h"

static Ref<Prestige_UI_Screen_1_2> open;

void Prestige_UI_Screen_1_2::Fill() {
  // Levels count from 0: level 0 puts 1 into the title and 2, the next chapter, into the text
  // below.
  window->SetTitle(Tr("prestige", "done", level + 1));
  window->content->Create<Text>(Tr("loading", "chapter", level + 2), Theme::Size("huge"))->Bold().Align(0.5f);
  const Ref<Button> expand = window->content->Create<Button>();
  expand->object->name = "expand";
  expand->SetSize({900, 130});
  expand->AddLabel(PrestigeUI_Handler::CostText());
  expand->onClick.Add(this, [] { PrestigeHandler::Instance()->DoPrestige(); });
}

std::string PrestigeUI_Handler::CostText() {
  const IdleCurrency cash = DataStructure::Instance()->gameCurrency();
  return (cash <= 1000 ? "0" : cash.ToShortStringIntRound(false, "#.##")) + " <icon=cash>";
}

void PrestigeUI_Handler::CheckAndEnablePrestugeUI() {
  const int level = PrestigeHandler::CurrentPrestigeLevel();
  if (PrestigeHandler::IsReadyToPrestige() && level < PrestigeHandler::PRESTIGE_MAX_LEVEL) EnableFirstPanle(level);
}

void PrestigeUI_Handler::EnableFirstPanle(int level) {
  // For a chapter without a window of its own the last one comes again.
  static PerGame<std::optional<int>> last;
  // A level out of range leaves the stored one: after 0, a call with -1 shows 0 again. Before the
  // first valid level nothing opens.
  if (level >= 0 && level < PrestigeHandler::PRESTIGE_MAX_LEVEL) *last = level;
  if (!last->has_value()) return;
  ClosePanle();
  UIHandler::Instance()->CloseAllPanel();
  open = UIHandler::DisplayPopup<Prestige_UI_Screen_1_2>(**last);
}

void PrestigeUI_Handler::ClosePanle() {
  if (open) open->Hide();
}
