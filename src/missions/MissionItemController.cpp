#include "missions/MissionItemController.h"

#include "core/GameManager.h"
#include "economy/DataStructure.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/NumberMarks.h"
#include "missions/MissionHandler.h"
#include "missions/MissionScreen.h"
#include "progression/PrestigeHandler.h"
#include "services/GA_Event_Wrapper.h"
#include "services/PromotionView.h"
#include "ui/ParticleHandler.h"
#include "ui/UIManager.h"
#include "widgets/SpendButton.h"

using Missions::ClaimWay;
namespace ConfigKeys = Missions::ConfigKeys;

static constexpr float rowHeight = 272;

MissionItemController::MissionItemController(Ref<TaskListener> mission)
    : Surface(Theme::Get("row"), 34), mission(std::move(mission)) {
  SetSize({900, rowHeight});
}

void MissionItemController::OnCreate() {
  iconGround = Create<Surface>(Theme::Get("panel"), 54);
  iconGround->At({0, 0}, {20, 18}, {108, 108});
  taskIcon = Create<Image>(mission->taskInfo.icon);
  taskIcon->At({0, 0}, {26, 24}, {96, 96});
  description = Create<Text>(mission->taskInfo.Title(), 40);
  description->Bold().At({0, 0}, {142, 14}, {740, 56});
  fillBar = Create<Gauge>();
  fillBar->At({0, 0}, {142, 84}, {400, 34});
  taskCurrentValue = fillBar->Create<Text>("", 28);
  taskCurrentValue->Bold().Align(0.5f).Fill(0, -4, 0, -4);
  reward = Create<Text>("", 42);
  reward->Bold().Align(1).At({1, 0}, {-28, 74}, {290, 54});
  actions = Create<Row>(14);
  actions->At({1, 1}, {-24, -20}, {852, 112});
  Refresh();
}

MissionItemController::MissionItemStage MissionItemController::Stage() const {
  if (!mission || mission->taskInfo.IsCollected()) return MissionItemStage::Leaving;
  if (mission->taskInfo.IsCompleted()) return MissionItemStage::CompletedAndReadyToClaim;
  return mission->taskInfo.IsWaiting() ? MissionItemStage::TimerRunning : MissionItemStage::InProgress;
}

void MissionItemController::Refresh() {
  // A row leaves once.
  if (stage == MissionItemStage::Leaving) return;
  const MissionItemStage now = Stage();
  if (std::exchange(stage, now) != now) {
    if (stage == MissionItemStage::Leaving) return DestroyWithEffect();
    actions->object->DestroyChildren();
    refreshButtons = {};
    const bool isReady = stage == MissionItemStage::CompletedAndReadyToClaim;
    SetColor(Theme::Get(isReady ? "yellow" : "row"));
    iconGround->SetShown(isReady);
    // What has been reached before it begins may not count.
    fillBar->SetShown(stage != MissionItemStage::TimerRunning);
    const bool standsOut = ConfigKeys::HighLight.In(mission->taskInfo.overrideData).value_or(false);
    Border(standsOut && !isReady ? 8 : 0, Theme::Get("yellow"));
    if (stage == MissionItemStage::TimerRunning) FillTimerRunning();
    if (stage == MissionItemStage::InProgress) FillInProgress();
    if (isReady) FillReadyToClaim();
  }
  const auto& [part, words] = mission->Progress();
  fillBar->Set(part);
  taskCurrentValue->Set(words);
  // A bare sum would look like a price.
  reward->Set((stage == MissionItemStage::CompletedAndReadyToClaim ? "" : "+ ") +
              mission->rewardModel.GetAmountInText());
  if (refreshButtons) refreshButtons();
}

// What is free stands first, and takes the room that the others leave.
Ref<Button> MissionItemController::AddFreeButton(const std::string& text, std::function<void()> click) {
  const Ref<Button> button = actions->Create<Button>("green");
  button->Grow().SetSize({250, 112});
  button->Create<Text>(text, 42, Theme::Get("text light"))->Bold().Align(0.5f).Fill(10, 4, 10, 14);
  button->onClick.Add(this, std::move(click));
  return button;
}

PromotionView MissionItemController::Describe(bool isForGems) const {
  PromotionView offer;
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.source = Source::mission_page;
  offer.mission_id = mission->taskInfo.uniqueId;
  offer.offer_type = "single";
  offer.payment_currency = isForGems ? GameUpgradeCostSource::GEMS : GameUpgradeCostSource::RV_AD;
  return offer;
}

void MissionItemController::FillTimerRunning() {
  const PrestigeLevelData& chapter = PrestigeHandler::currentPrestigeData();
  const Ref<SpendButton> skip =
      actions->Create<GemSpendButtonController>(chapter.missionSkipTimeGemCost, "Gem_MissionTimerSkip");
  skip->externalValidation = [this] { return Stage() == MissionItemStage::TimerRunning; };
  skip->onSuccess.Add(this, [this, &chapter] {
    PromotionView offer = Describe(true);
    offer.item_type = "timer_skip";
    offer.ui_name = "Skip wait time";
    offer.offer_name = "mission_wait_timer_skip_using_hc";
    // Reports tell the chapter's usual price.
    offer.price_game_currency = chapter.gemsCost;
    GameManager::Instance()->OnPromotionViewData(offer, true);
    MissionHandler::Instance()->ClearWaitTimeOfTask(mission);
  });
  refreshButtons = [this, skip] {
    skip->SetLabel(Tr("missions", "text_sec_with_space", TimerDetails::FormatTimer(mission->taskInfo.Timer())));
  };
}

namespace {
// It tells how many adverts were seen of those that it takes, or how many times the reward one brings.
struct CountingAdvertButton : RvTicketButtonController {
  using RvTicketButtonController::RvTicketButtonController;
  std::string PriceText() const override { return RvTicketButtonController::PriceText() + " " + count; }
  void Pay() override {
    wasTicket = DataStructure::Instance()->IsTicketAvailable();
    RvTicketButtonController::Pay();
  }
  std::string count;
  // What was paid last.
  bool wasTicket = false;
};
}  // namespace

void MissionItemController::FillInProgress() {
  const MissionTaskModel& task = mission->taskInfo;
  const auto isRunning = [this] { return Stage() == MissionItemStage::InProgress; };
  AddFreeButton(Tr("missions", "go"), [this] {
    UIManager::GetScreen<MissionScreen>()->Hide();
    mission->OnClickTask();
  })->object->name = "GoNow";
  Ref<SpendButton> forGems;
  Ref<CountingAdvertButton> forAdverts;
  if (task.rvCostToSkipMission > 0) {
    forAdverts = actions->Create<CountingAdvertButton>("RV_MissionSkip");
    forAdverts->SetLabel(Tr("missions", "skip"));
    forAdverts->externalValidation = isRunning;
    forAdverts->onSuccess.Add(this, [this, forAdverts] {
      const MissionTaskModel& task = mission->taskInfo;
      if (task.IncrementRVWatchCount(task.GetRVCostCount(task.GetProgress()))) {
        MissionHandler::Instance()->SkipTask(mission);
        if (!forAdverts->wasTicket) GA_Event_Wrapper::Trigger_MissionSkipEvent(task.localId, false);
      }
      Refresh();
    });
  }
  if (task.gemCostToSkipMission > 0) {
    forGems = actions->Create<GemSpendButtonController>(0, "Gem_MissionComplete");
    forGems->externalValidation = isRunning;
    forGems->onSuccess.Add(this, [this] {
      MissionHandler::Instance()->SkipTask(mission);
      GA_Event_Wrapper::Trigger_MissionSkipEvent(mission->taskInfo.localId, true);
    });
    forGems->SetLabel(Tr("missions", "skip"));
  }
  refreshButtons = [this, forGems, forAdverts] {
    const MissionTaskModel& task = mission->taskInfo;
    const float part = task.GetProgress();
    if (forGems) forGems->SetPrice(task.GetGemCostForMission(part));
    if (forAdverts) forAdverts->count = fmt::format("{}/{}", task.GetTotalRvWatched(), task.GetRVCostCount(part));
  };
}

void MissionItemController::FillReadyToClaim() {
  const Missions::RewardModel& gift = mission->rewardModel;
  const auto isReady = [this] { return Stage() == MissionItemStage::CompletedAndReadyToClaim; };
  AddFreeButton(Tr("missions", "collect"), [this] { MissionHandler::Instance()->Claim(mission); })->object->name =
      "Collect";
  Ref<StoreBaseButton> forGems;
  Ref<CountingAdvertButton> forAdvert;
  if (gift.IsOffered(ClaimWay::Gems)) {
    forGems = actions->Create<GemSpendButtonController>(gift.GemsCost(), "Gem_Missionclaim");
    forGems->externalValidation = isReady;
    forGems->onSuccess.Add(this, [this] { ClaimMore(ClaimWay::Gems); });
  }
  if (gift.IsOffered(ClaimWay::Advert)) {
    forAdvert = actions->Create<CountingAdvertButton>("RV_Missionclaim");
    forAdvert->count =
        "<size=85%>" + Tr("common", "common_text_collect_x", int(gift.Multiplier(ClaimWay::Advert))) + "</size>";
    forAdvert->externalValidation = isReady;
    forAdvert->onSuccess.Add(this, [this] { ClaimMore(ClaimWay::Advert); });
  }
  refreshButtons = [this, forGems, forAdvert] {
    const Missions::RewardModel& gift = mission->rewardModel;
    if (forGems) forGems->SetLabel(gift.GetAmountInText(ClaimWay::Gems));
    if (forAdvert) forAdvert->SetLabel(gift.GetAmountInText(ClaimWay::Advert));
  };
}

void MissionItemController::ClaimMore(ClaimWay way) {
  const Missions::RewardModel& gift = mission->rewardModel;
  const bool isForGems = way == ClaimWay::Gems;
  const std::string times = PlainFormat(gift.Multiplier(way), "0.##");
  PromotionView offer = Describe(isForGems);
  offer.item_type = "soft_A";
  offer.ui_name = fmt::format("Collect {}x", times);
  offer.offer_name = fmt::format("mission_complete_soft_A_{}x_using_{}", times, isForGems ? "hc" : "rv");
  if (isForGems) offer.price_game_currency = gift.GemsCost();
  if (!isForGems) offer.placement_id = "RV_Missionclaim";
  Missions::RewardModel::UpdateAnalyticsData(offer, gift.rewardType(), gift.GetAmount(way));
  for (const bool isPurchase : {false, true}) GameManager::Instance()->OnPromotionViewData(offer, isPurchase);
  MissionHandler::Instance()->Claim(mission, way);
}

void MissionItemController::DestroyWithEffect() {
  const Ref<MissionScreen> list = UIManager::GetScreen<MissionScreen>();
  ParticleHandler::PlayMissionKeyCollectParticle(taskIcon, list->key(), {});
  MoveLocal(this, {1500, 0, 0}, 0.3f).On(Clock::Real).Then([this, list] {
    Destroy();
    list->Refresh();
  });
}
