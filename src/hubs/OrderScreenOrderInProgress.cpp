#include "hubs/OrderScreenOrderInProgress.h"

#include "hubs/OrderMoments.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/ParticleHandler.h"
#include "ui/UIHandler.h"
#include "widgets/SmallWidgets.h"
#include "widgets/SpendButton.h"
#include "widgets/WindowFrame.h"

void OrderScreenOrderInProgress::OnCreate() {
  const HubDescription& rules = hub->rules;
  orderTextView = AddSpeaker(mainIcon);
  const Ref<Column> progress = Create<Column>(14);
  progress->Stretch();
  statusTextView = progress->Create<Text>("", 42);
  statusTextView->Bold().Align(0.5f).SetSize({924, 60});
  progressbarView = progress->Create<Gauge>();
  progressbarView->SetSize({924, 44});
  if (rules.obstacle) {
    obstacle = progress->Create<InfoRow>("warning", Say("obstacle"));
    AddShowMe(obstacle, "help", [this] {
      const std::optional<HubDescription::Obstacle> found = hub->rules.obstacle();
      UIHandler::Instance()->CloseAllPanel();
      if (found) found->lead();
    });
    Every(Clock::Real, 0, 1, [this] { ShowObstacle(); });
  }
  if (rules.isSentByPlayer) {
    OrderMoments::onAccepted->Add(this, [this](const std::string& scope, bool) {
      if (scope == hub->rules.scope.name && !FTUE_Handler::Instance()->isPlayingAnyTutorial()) PointToSender();
    });
  }
  if (rules.canCancel) {
    const Ref<Button> cancel = progress->Create<Button>("quiet");
    cancel->object->name = "cancel";
    cancel->SetSize({924, 110});
    cancel->AddLabel(Say("cancel"), 42);
    cancel->onClick.Add(this, [this] { hub->DoOnOrderCancel(); });
  }
  inProgressParent = progress;
  hub->onPaid.Add(this, [] {
    for (const CollectEffectType reward : {CollectEffectType::Cash, CollectEffectType::BizCash})
      ParticleHandler::DisplayCollectionEffect(reward);
  });

  const Ref<Row> rewards = Create<Row>(14);
  rewards->Stretch().SetSize({924, 330});
  completedParent = rewards;
  const Ref<Button> claim = AddClaim(1, "green")->Create<Button>();
  claim->object->name = "claim";
  claim->Fill(16, 190, 16, 16);
  claim->AddLabel(Say("claim"), 40);
  claim->onClick.Add(this, [this] { hub->DoOnClaimed(); });
  AddPaidClaim(AddClaim(rules.rvMultiplier, "purple")->Create<RvTicketButtonController>(rules.placements.claimAdvert),
               GameUpgradeCostSource::RV_AD);
  AddPaidClaim(AddClaim(rules.diamondsMultiplier, "blue")
                   ->Create<GemSpendButtonController>(rules.diamondCostForMultiplier, rules.placements.claimGems),
               GameUpgradeCostSource::GEMS);
}

// So many times the cash, and beneath it what that costs.
Ref<Surface> OrderScreenOrderInProgress::AddClaim(int multiplier, const char* color) {
  const Ref<Surface> card = completedParent->Create<Surface>(Theme::Get("row"), 36);
  // What costs nothing is the larger one.
  card->Grow(multiplier == 1 ? 1.5f : 1);
  const Ref<Text> times = card->Create<Text>(fmt::format("× {}", multiplier), 60, Theme::Get(color));
  times->Bold().Align(0.5f).Fill(8, 16, 8, 230);
  const Ref<Text> reward = card->Create<Text>("", 44);
  reward->Bold().Align(0.5f).Fill(8, 104, 8, 156);
  claims.push_back({multiplier, reward});
  return card;
}

void OrderScreenOrderInProgress::AddPaidClaim(const Ref<StoreBaseButton>& button, GameUpgradeCostSource payment) {
  button->Fill(16, 190, 16, 16);
  button->externalValidation = [hub = hub] { return hub->Is(OrderStatus::OrderToClim); };
  button->onSuccess.Add(this, [=, this] {
    // Once it is claimed, nobody knows what it was.
    if (hub->Is(OrderStatus::OrderToClim)) ReportClaim(payment, true);
    hub->DoOnClaimed(payment);
  });
}

void OrderScreenOrderInProgress::ReportClaim(GameUpgradeCostSource payment, bool isPurchase) const {
  const HubDescription& rules = hub->rules;
  const bool isGems = payment == GameUpgradeCostSource::GEMS;
  const int multiplier = isGems ? rules.diamondsMultiplier : rules.rvMultiplier;
  const ClienRewardInfo reward{hub->GetRewardAmount(multiplier), hub->order.Client().clienRewardInfo.bizReward};
  Report("soft_A",
         fmt::format("{}_collect_soft_A{}_{}x_using_{}", rules.reports.largerClaim,
                     reward.bizReward > 0 ? "_soft_B" : "", multiplier, isGems ? "hc" : "rv"),
         payment, 0, isPurchase, reward);
}

void OrderScreenOrderInProgress::OnEnter() {
  const HUB_ClientInfo& client = hub->order.Client();
  const bool isDone = hub->Is(OrderStatus::OrderToClim);
  window->SetTitle(Say(isDone ? "ordercomplete_title_capital" : "indelivery_title_capital"));
  ShowClient(mainIcon, client, "body");
  inProgressParent->SetShown(!isDone);
  completedParent->SetShown(isDone);
  orderTextView->Set(Say(isDone ? "thanks" : "ordered", AmountText(client)) + "\n" + RewardText(client));
  for (const Claim& claim : claims) {
    claim.reward->Set("<icon=cash> " + hub->GetRewardAmount(claim.multiplier).ToShortString());
    FitText(claim.reward, 44, 214);
  }
  if (!isDone) return;
  ReportClaim(GameUpgradeCostSource::GEMS, false);
  ReportClaim(GameUpgradeCostSource::RV_AD, false);
}

void OrderScreenOrderInProgress::PointToSender() {
  ShowObstacle();
  UIHandler::Instance()->PlayTappingHandOnButton(obstacle->actions->object->FindBelow<Button>());
}

void OrderScreenOrderInProgress::ShowObstacle() {
  const std::optional<HubDescription::Obstacle> found = hub->rules.obstacle();
  obstacle->SetShown(found.has_value());
  if (!found) return;
  obstacle->image->SetIcon(found->isFine ? "truck" : "warning");
  obstacle->title->Set(Say(found->isFine ? "under_way" : "obstacle"));
  obstacle->text->Set(found->text);
  obstacle->actions->SetShown(bool(found->lead));
}

void OrderScreenOrderInProgress::OnStatusUpdated() {
  const OrderModel& order = hub->order;
  if (hub->Is(OrderStatus::OrderToClim)) return;
  // In the same goods that the bar counts.
  statusTextView->Set(hub->rules.isShipped ? Say("loading", order.boxesLoaded, order.Client().GetTotal())
                                           : Say("arriving", AmountText(order.Client(), &order.delivered)));
  progressbarView->Set(hub->GetProgress());
}
