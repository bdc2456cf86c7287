#include "missions/MissionScreen.h"

#include "core/GameChapter.h"
#include "missions/MissionHandler.h"
#include "missions/MissionItemController.h"
#include "missions/MissionLevelProgressLogic.h"
#include "missions/MissionPageInfoView.h"
#include "missions/MissionPanel_ChestAnimation.h"
#include "services/QuillmarshSetup.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"
#include "widgets/Shelf.h"

// The bar behind the words "2 of 5": as wide as the part of the pack that is claimed.
class PackBar : public Surface {
 public:
  PackBar() : Surface(Theme::Get("green dark"), 40) {}
  void Measure() override {
    const Vec2 strip = Of(*object->Parent())->Size();
    At({0, 0}, {}, part > 0 ? Vec2{std::max(strip.y, strip.x * part), strip.y} : Vec2{});
  }
  float part = 0;
};

void MissionScreen::Open() {
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  missions->WasShown = true;
  if (missions->missionController.IsAllMissionCompleted()) return missions->DoOnGameReadyForPrestige();
  UIHandler::Instance()->CloseAllPanel();
  UIManager::GetScreen<MissionScreen>()->Display();
}

void MissionScreen::OnCreate() {
  BaseScreen::OnCreate();
  Every(Clock::Game, 1, 1, [this] {
    if (IsShown()) Refresh();
  });
  MissionHandler::Instance()->onChanged.Add(this, [this] {
    if (IsShown()) Refresh();
  });
}

void MissionScreen::Fill() {
  rows.clear();
  isFilled = false;
  window->SetTitle(Tr("missions", "title", GameChapter::CurrentPrestigeLevel() + 1));
  map = window->content->Create<MissionLevelProgressLogic>();
  const Ref<Surface> strip = window->content->Create<Surface>(Theme::Get("text"), 40);
  strip->SetSize({900, 80});
  packDone = strip->Create<PackBar>();
  progress = strip->Create<Text>("", 36, Theme::Get("text light"));
  progress->Bold().Align(0.5f).Fill(30, 0, 92, 0);
  const Ref<Button> info = strip->Create<Button>("row", 34.0f);
  info->Thick(5).At({1, 0.5f}, {-6, 0}, {68, 68});
  info->Create<Image>("help")->At({0.5f, 0.5f}, {}, {44, 44});
  info->object->name = "About missions";
  info->onClick.Add(this, &MissionPageInfoView::Open);
  list = window->content->Create<Shelf>();
}

void MissionScreen::PrepareForInAnimation() {
  // Each time the list opens, its rows are sorted anew, and it begins at the top.
  list->object->DestroyChildren();
  rows.clear();
  isFilled = false;
  window->object->FindBelow<Scroll>()->ScrollTo(0, 0);
  map->UpdateTruckPosition(
      MissionHandler::Instance()->missionController.GetTotalCountOfCompletedClaimedMission().collected, true);
  Refresh();
}

void MissionScreen::AfterScreenInAnimationCompleted() {
  BaseScreen::AfterScreenInAnimationCompleted();
  Refresh();
}

void MissionScreen::OnClickClose() {
  Hide();
  QuillmarshSetup::DisplayInterstitial("ExitMissions");
}

// What can be claimed stands first. Those of the next pack drive in one after the other.
void MissionScreen::AddRows() {
  std::vector<Ref<TaskListener>> added;
  std::ranges::copy_if(MissionHandler::Instance()->taskListenerList, std::back_inserter(added),
                       [this](const Ref<TaskListener>& listener) {
                         return std::ranges::none_of(rows, [&](const auto& row) { return row->Shows(listener); });
                       });
  std::ranges::stable_partition(added, [](const Ref<TaskListener>& listener) { return listener->IsReadyToClaim(); });
  for (size_t i = 0; i < added.size(); ++i) {
    const Ref<MissionItemController> row = list->Create<MissionItemController>(added[i]);
    rows.push_back(row);
    row->onClick.Add(this, [this, row] { Unfold(row); });
    if (!isFilled) continue;
    row->object->SetLocalPosition({-1500, 0, 0});
    MoveLocal(row, {0, 0, 0}, 0.3f).Delay(0.1f * float(i)).On(Clock::Real);
  }
  isFilled = true;
}

void MissionScreen::Unfold(const Ref<MissionItemController>& row) {
  unfolded = row;
  for (const Ref<MissionItemController>& one : rows) one->Unfold(one == row);
}

void MissionScreen::Refresh() {
  if (!window) return;
  const Ref<MissionHandler> missions = MissionHandler::Instance();
  std::erase_if(rows, [](const Ref<MissionItemController>& row) { return !row; });
  for (const Ref<MissionItemController>& row : rows) row->Refresh();
  AddRows();
  if (!unfolded && !rows.empty()) Unfold(rows.front());
  const Missions::MissionCount count =
      missions->missionController.GetTotalCountOfCompletedClaimedMission_FromActivePack();
  progress->Set(Tr("missions", "pack", count.collected, count.total));
  packDone->part = float(count.collected) / float(std::max(1, count.total));
  map->UpdateTruckPosition(missions->missionController.GetTotalCountOfCompletedClaimedMission().collected, false);
  // The chest comes when the last row has left.
  if (!rows.empty() || !IsShown()) return;
  if (missions->PackToClaim()) return MissionPanel_ChestAnimation::Open();
  if (missions->missionController.IsAllMissionCompleted()) Hide();
}
