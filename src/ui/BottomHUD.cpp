#include "ui/BottomHUD.h"

#include "engine/Texts.h"
#include "town/TrashPileData.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"

void BottomHUD::OnCreate() {
  bar = Ui::Root(Layer::Hud).Create<Surface>(Theme::Get("panel"), Corners(48, 0));
  bar->Shadow().Solid().At({0.5f, 1}, {0, 0}, {1080, 206});
  buttons = bar->Create<Row>(0);
  buttons->Fill(20, 22, 20, 14);
  AddButton("truck", "depot", "blue", [] { UIHandler::Instance()->Open("TruckUIPanel"); });
  AddButton("house", "town", "orange", [] {
    const Ref<TrashPileData> piles = TrashPileData::Instance();
    if (!piles->IsAnyHomeVisible()) return TutorialHandler::UpgradeTutorial(TutorialType::CleanDump);
    UIHandler::Instance()->OpenHousePanel(-1);
  });
  AddButton("factory", "plants", "green", [] { UIHandler::Instance()->Open("DumpyardUpgradePanel"); });
}

void BottomHUD::AddButton(const std::string& icon, const std::string& key, const char* color, std::function<void()> open) {
  const Ref<Column> column = buttons->Create<Column>(4);
  column->Grow().SetSize({190, 170});
  const Ref<Button> button = column->Create<Button>(Theme::Get(color), Theme::Get(std::string(color) + " dark"), 34);
  button->object->name = key;
  button->SetSize({128, 116});
  button->Create<Image>(icon)->At({0.5f, 0.42f}, {0, 0}, {76, 76});
  button->onClick.Add(this, std::move(open));
  const Ref<Text> label = column->Create<Text>(TextKey{"common", key}, 32);
  label->Align(0.5f).SetSize({190, 40});
}

void BottomHUD::SetOpen(bool open) {
  if (std::exchange(isOpen, open) == open) return;
  StopTweens(bar);
  bar->Show();
  Tween slide = MoveLocal(bar, {0, open ? 0.0f : 260.0f, 0}, 0.3f);
  slide.On(Clock::Real);
  if (!open) slide.Then([bar = bar] { bar->Hide(); });
}
