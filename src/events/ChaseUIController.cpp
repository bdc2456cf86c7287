#include "events/ChaseUIController.h"

#include "core/GameManager.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/Screen.h"
#include "events/ChaseGrandPriceRewardScreen.h"
#include "events/ChaseScreens.h"
#include "events/ChaseSystem.h"
#include "store/ShowWhenIdle.h"
#include "ui/HudCorners.h"
#include "widgets/GamePlayHudButtonView.h"

void ChaseUIController::OnCreate() {
  const std::string& place = controller->runtimeModel.internal_RemoteConfig.badge_placements;
  const Ref<HudCorners> corners = UIHandler::Instance()->corners;
  const BadgePlacements corner = HudCorners::GetPlacementFromPiggyBankString(place, BadgePlacements::BottomRight);
  widget = corners->AddBadge(corner, "");
  widget->object->name = "Chase";
  widget->onClick.Add(this, &ChaseUIController::OnWidgetClicked);
  progress = widget->Create<Gauge>(Theme::Get("fill"), Gauge::Shape::Ring);
  progress->Fill(4, 4, 4, 4);
  count = widget->Create<Text>("", 30);
  count->Bold().Align(0.5f).Outline(6, Theme::Get("panel")).At({0.5f, 1}, {0, 2}, {130, 40});
  widget->Create<GamePlayHudButtonView>("gift");
  clock = corners->Get(corner)->Create<Text>("", 26, Theme::Get("text light"));
  clock->Bold().Align(0.5f).Outline(5, Theme::Get("text")).SetSize({140, 34});
  controller->onChaseCalculationCompleted.Add(this, [this](int items) { itemsToFly += items; });
  controller->onStateChanged.Add(this, &ChaseUIController::Refresh);
  Every(Clock::Real, 1, 1, [this] { Refresh(); });
  Refresh();
  CheckAutoOpen();
}

void ChaseUIController::DestroyUI() {
  widget->Destroy();
  clock->Destroy();
  if (reward) reward->Destroy();
  UIManagerExtension::HideAndDestroy(UIManager::FindScreen<ChaseMainScreenView>());
  Destroy();
}

std::string ChaseUIController::TimeText() const {
  const double left = controller->runtimeModel.internal_RemoteConfig.end_time - ChaseSystem::GetUTCTimeNow();
  if (controller->runtimeModel.isClosed || left <= 0) return Tr("Chase", "closed");
  constexpr double day = 24 * 3600;
  return left >= 2 * day ? Tr("Store", "days", std::floor(left / day)) : TimerDetails::FormatTimer(left);
}

void ChaseUIController::Refresh() {
  if (!controller) return;
  const ChaseState state = controller->State();
  if (state == ChaseState::ReadyToClose && !reward) return ChaseSystem::Instance()->ClearCurrentChaseEvent();
  widget->SetShown(state != ChaseState::Pause);
  clock->SetShown(state != ChaseState::Pause);
  clock->Set(TimeText());
  widget->object->FindBelow<Image>()->SetPicture(controller->Get(ChaseController::Badge));
  const bool isRewardWaiting = controller->IsRewardWaiting();
  using Look = GamePlayHudButtonStatus;
  widget->object->FindBelow<GamePlayHudButtonView>()->UpdateCurrentState(isRewardWaiting ? Look::AlertIcon
                                                                                         : Look::None);
  PointOut();
  if (itemsToFly > 0) return Collect();
  const Chase::RuntimeModel& model = controller->runtimeModel;
  const Chase::MilestoneModel& milestone = model.milestoneModels[model.CurrentMilestone()];
  count->Set(fmt::format("{}/{}", milestone.itemCollected, milestone.itemsRequired));
  progress->Set(float(milestone.itemCollected) / float(milestone.itemsRequired));
  if (isRewardWaiting) Wait([this](const Item& item) { Start(DisplayWhenIdle(item)); });
}

// To who has never opened it.
void ChaseUIController::PointOut() {
  if (wasPointedOut || ChaseSystem::Instance()->IsChaseFTUEDone || UIHandler::IsPlayerBusy()) return;
  wasPointedOut = true;
  const bool isRight = widget->Area().Center().x > float(Screen::Width()) / 2;
  UIHandler::Instance()->PlayTappingHandOnButton(widget,
                                                 isRight ? TaapingHandSide::LeftSide : TaapingHandSide::RightSide);
}

// In the game's queue, unless something of the event waits there already.
void ChaseUIController::Wait(std::function<void(const Item&)> start) {
  if (!waiting.expired() || reward) return;
  const Item item = GameManager::Instance()->GetPipeline().GetNewQueueItem();
  waiting = item;
  item->rank = 100;
  item->onStart = std::move(start);
  item->AddToQueue();
}

void ChaseUIController::CheckAutoOpen() {
  const Internal_RemoteConfigChaseItem& config = controller->runtimeModel.internal_RemoteConfig;
  const bool isDue = Time::Utc() - lastOpened.Get() > double(config.autoOpenCooldownInSec);
  if (!config.autoOpenOnBoot || !isDue || !ChaseSystem::Instance()->IsChaseFTUEDone) return;
  Wait([this](const Item& item) {
    lastOpened = Time::Utc();
    Start(ShowWhenIdle<ChaseMainScreenView>(item));
  });
}

void ChaseUIController::OnWidgetClicked() {
  lastOpened = Time::Utc();
  UIHandler::Instance()->DestroyTappinghand();
  UIManager::GetScreen<ChaseMainScreenView>()->Display();
  TellOfChase("click", "chase");
  DisplayChaseRewards({});
}

// What came in flies to the badge, or to the bar of the open page, as soon as the player can see it.
void ChaseUIController::Collect() {
  const Ref<ChaseMainScreenView> page = UIManager::FindScreen<ChaseMainScreenView>();
  const bool isPageOpen = page && page->IsShown();
  if (!isPageOpen && (UIHandler::Instance()->IsAnyBottomPanelOpen() || UIHandler::IsAnyGeneralPopupActive())) return;
  const Ref<Widget> target = isPageOpen ? page->bar : Ref<Widget>(widget);
  const Vec2 goal = UIHandler::GetWorldToViewPortPoint(target);
  Random& random = Engine::Get().random;
  constexpr int most = 20;
  const int flying = std::min(std::exchange(itemsToFly, 0), most);
  for (int i = 0; i < flying; ++i) {
    const Ref<Image> item = Ui::Root(Layer::System).Create<Image>("", Vec2{76, 76});
    item->SetPicture(controller->Get(ChaseController::Icon));
    item->At({0.5f, 0.5f}, {}, {76, 76});
    item->object->SetLocalScale({0.1f, 0.1f, 1});
    Scale(item, 1, 0.2f).On(Clock::Real);
    const float angle = random.Float(0, 2 * float(M_PI)), radius = random.Float(0, 300);
    MoveLocal(item, {radius * std::cos(angle), radius * std::sin(angle), 0}, 0.2f).On(Clock::Real).Then([=] {
      MoveLocal(item, {goal.x, goal.y, 0}, 0.5f)
          .Ease(Ease::InCirc)
          .Delay(0.3f * float(i) / most)
          .On(Clock::Real)
          .Then([=] {
            item->Destroy();
            if (target && !HasTweens(target)) Scale(target, 1.2f, 0.07f).On(Clock::Real).Repeat(2, true);
          });
    });
  }
}

Routine ChaseUIController::DisplayWhenIdle(Item item) {
  co_await UIHandler::WaitUntilIdle(1);
  DisplayChaseRewards(item);
}

void ChaseUIController::DisplayChaseRewards(const Item& item) {
  if (reward) return;
  const std::vector<Chase::MilestoneModel>& ladder = controller->runtimeModel.milestoneModels;
  const auto next = std::ranges::find_if(ladder, &Chase::MilestoneModel::IsRewardWaiting);
  const auto goOn = [self = Ref(this), item] {
    self->reward = {};
    self->Refresh();
    if (self) self->DisplayChaseRewards(item);
  };
  if (next != ladder.end()) {
    const auto screen = UIHandler::DisplayPopup<ChaseRewardScreen>(controller, size_t(next - ladder.begin()));
    screen->onClosed.Add(this, goOn);
    reward = screen;
    if (next == ladder.begin()) TellOfChase("impression", "chase_bar_end", "chase_claim_reward_page");
  } else if (controller->IsGrandPricePending()) {
    const auto chest = Ui::Root(Layer::Popups).Create<ChaseGrandPriceRewardScreen>();
    FillChest(*chest);
    chest->onFinished.Add(this, goOn);
    reward = chest;
    TellOfChase("impression", "chase_end", "chase_grand_claim_reward_page");
  }
}

void ChaseUIController::FillChest(ChaseGrandPriceRewardScreen& chest) {
  const auto report = std::make_shared<CollectAGS>(CollectAGS{TriggeredBy::chase, Source::chase});
  std::vector<Chase::RewardModel>& rewards = controller->runtimeModel.grandPriceRewards;
  report->offer_type = rewards.size() > 1 ? "bundle" : "single";
  report->offer_name = "chase_grand_reward";
  for (Chase::RewardModel& one : rewards) {
    if (one.isRewardClaimed) continue;
    chest.SetRewardFromSDK(
        {.type = one.rewardType, .text = one.CalculateValue().ToShortString(), .claim = [&one, report] {
           one.UpdateAGSEventParameters(*report);
           one.DoClaim();
         }});
  }
  chest.onFinished.Add(this, [report] { GameManager::Instance()->PassCollectAGSEventData(*report); });
}
