#include "events/ChaseScreens.h"

#include "core/GameManager.h"
#include "events/ChaseSystem.h"
#include "events/ChaseUIController.h"
#include "toolbox/GameUtility.h"
#include "widgets/Confetti.h"
#include "widgets/SmallWidgets.h"
#include "widgets/WindowFrame.h"

static constexpr float width = 924;

static Ref<Button> AddButton(Object& content, const char* name, const std::string& label) {
  const Ref<Button> button = content.Create<Button>("green");
  button->object->name = name;
  button->SetSize({width, 128});
  button->AddLabel(label);
  return button;
}

static Ref<Image> AddPicture(Object& parent, const std::shared_ptr<const Picture>& picture, Vec2 size) {
  const Ref<Image> image = parent.Create<Image>("", size);
  image->SetPicture(picture);
  return image;
}

// How far it is filled, with a text on it.
static Ref<Text> AddCount(const Ref<Gauge>& bar, int collected, int required) {
  bar->Set(float(collected) / float(required));
  const Ref<Text> text = bar->Create<Text>(fmt::format("{}/{}", collected, required), 36);
  text->Bold().Align(0.5f).Fill();
  return text;
}

// --- The event's page

std::string ChaseMainScreenView::screenTitle() const { return Tr("Chase", "title"); }

static std::string TimeText() {
  return ChaseSystem::Instance()->chaseWidgetUIController->TimeText(
      &GameUtility::TimeSpanFormat_dhms_Auto_DigitalClock);
}

void ChaseMainScreenView::OnCreate() {
  BaseScreen::OnCreate();
  Every(Clock::Real, 1, 1, [this] {
    if (IsShown() && clock && ChaseSystem::Instance()->chaseWidgetUIController) clock->Set(TimeText());
  });
}

void ChaseMainScreenView::Fill() {
  const ChaseController& chase = *ChaseSystem::Instance()->controller;
  const BoolProperty& isExplained = ChaseSystem::Instance()->IsChaseFTUEDone;
  bar = {};
  ShowBanner(chase);
  if (!isExplained || isExplaining) {
    isExplained = isExplaining = true;
    TellOfChase("impression", "direct_widget", "chase_tutorial_page");
    return ShowTutorialScreen(chase);
  }
  ShowMilestone(chase);
  ShowTasks(chase);
  if (!chase.runtimeModel.IsInfinite()) ShowGrandPrize(chase);
}

void ChaseMainScreenView::UpdateProgressBar(const Chase::MSArgs& next) {
  if (!bar) return;
  if (next.index != milestone) return FillAnew();
  bar->Set(float(next.endValue) / float(next.targetValue));
  count->Set(fmt::format("{}/{}", next.endValue, next.targetValue));
}

void ChaseMainScreenView::OnClickClose() {
  TellOfChase("click", "cross_button", "chase_main_screen_close_button");
  if (const auto town = ChaseSystem::Instance()->chaseWidgetUIController) town->SaveLastPopupOpenTimeStamp();
  HideAndDestroy();
}

void ChaseMainScreenView::ShowBanner(const ChaseController& chase) {
  const Ref<Image> banner = AddPicture(*window->content->object, chase.Get(ChaseController::Background), {width, 300});
  AddPicture(*banner->object, chase.Get(ChaseController::Title), {250, 250})->At({0.5f, 0.5f}, {}, {250, 250});
  const Ref<Surface> pill = banner->Create<Surface>(Theme::Get("panel"), 30);
  pill->At({1, 1}, {-20, -20}, {250, 60});
  pill->Create<Image>("clock")->At({0, 0.5f}, {14, 0}, {40, 40});
  clock = pill->Create<Text>(TimeText(), 34);
  clock->Bold().Align(0.5f).Fill(56, 0, 14, 0);
}

void ChaseMainScreenView::ShowTutorialScreen(const ChaseController& chase) {
  for (const auto& [icon, step] : {std::pair{"missions", "how_1"}, {"gift", "how_2"}, {"chest", "how_3"}}) {
    const std::string last = step == std::string_view("how_3") && chase.runtimeModel.IsInfinite() ? "how_on" : step;
    window->content->Create<InfoRow>(icon, Tr("Chase", last), Tr("Chase", last + "_text"));
  }
  AddButton(*window->content->object, "Start", Tr("Chase", "start"))->onClick.Add(this, [this] {
    TellOfChase("click", "tutorial_button", "chase_tutorial_end_button");
    TellOfChase("impression", "tutorial_button", "chase_main_page");
    isExplaining = false;
    FillAnew();
  });
}

void ChaseMainScreenView::ShowMilestone(const ChaseController& chase) {
  const Chase::MSArgs& shown = ChaseSystem::Instance()->chaseWidgetUIController->ShownProgress();
  milestone = shown.index;
  const Ref<Surface> card = window->content->Create<Surface>(Theme::Get("header"), 34);
  card->SetSize({width, 190});
  const std::string task = Tr("Chase", "collect", shown.targetValue) + " " + Tr("Chase", "to_win");
  card->Create<Text>(task, 36, Theme::Get("text light"))->Bold().At({0, 0}, {34, 24}, {600, 50});
  bar = card->Create<Gauge>();
  bar->At({0, 1}, {34, -34}, {590, 62});
  count = AddCount(bar, shown.endValue, shown.targetValue);
  const Ref<Surface> prize = card->Create<Surface>(Theme::Get("yellow"), 30);
  prize->At({1, 0.5f}, {-24, 0}, {250, 140});
  const Chase::RewardModel& reward = chase.runtimeModel.milestoneListModel.milestoneModels[milestone].reward;
  const Ref<Text> amount = prize->Create<Text>(reward.GetAmountText());
  amount->Bold().Align(0.5f).Fill();
  FitText(amount, 54, 220);
}

void ChaseMainScreenView::ShowTasks(const ChaseController& chase) {
  for (const Chase::TaskModel& task : chase.runtimeModel.taskModels) {
    const Ref<InfoRow> row = window->content->Create<InfoRow>("", task.Title());
    row->actions->Create<Text>(fmt::format("+{}", task.rewardValue), 48)->Bold();
    AddPicture(*row->actions->object, chase.Get(ChaseController::Icon), {84, 84});
  }
}

void ChaseMainScreenView::ShowGrandPrize(const ChaseController& chase) {
  const Chase::RuntimeModel& model = chase.runtimeModel;
  std::string all;
  for (const Chase::RewardModel& reward : model.grandPriceRewardModel.rewards) all += reward.GetAmountText() + "   ";
  const size_t left =
      model.milestoneListModel.GetTotalMilestones() - model.milestoneListModel.GetTotalCompletedMilestones();
  window->content->Create<InfoRow>("chest", all, Tr("Chase", "grand", left));
}

// --- A reward

std::string ChaseRewardScreen::screenTitle() const { return Tr("Chase", "reached", milestone + 1); }

void ChaseRewardScreen::Fill() {
  const Chase::MilestoneModel& done = chase->runtimeModel.milestoneListModel.milestoneModels[milestone];
  Object& content = *window->content->object;
  // It can't be left lying.
  window->closeButton->Hide();
  const Ref<Gauge> bar = content.Create<Gauge>();
  bar->SetSize({width, 62});
  AddCount(bar, done.itemCollected, done.itemsRequired);
  const Ref<Text> amount = content.Create<Text>(done.reward.GetAmountText(), 110);
  amount->Bold().Align(0.5f).SetSize({width, 220});
  Scale(amount, 1.08f, 0.5f).Ease(Ease::InOutSine).On(Clock::Real).Repeat(-1, true);
  window->Create<Confetti>()->IgnoreLayout().At({0.5f, 0.3f}, {}, {10, 10});
  AddButton(content, "Claim", Tr("Chase", "claim"))->onClick.Add(this, [this] {
    Hide();
    if (chase) Claim(chase->runtimeModel.milestoneListModel.milestoneModels[milestone].reward);
  });
}

void ChaseRewardScreen::Claim(Chase::RewardModel& reward) const {
  CollectAGS report{TriggeredBy::chase, Source::chase, "single", fmt::format("chase_reward_bar{}", milestone + 1)};
  report.additionalValues["triggered_by"] = "chase_bar_end";
  reward.UpdateAGSEventParameters(report);
  reward.DoClaim();
  GameManager::Instance()->PassCollectAGSEventData(report);
}
