#include "farm/ComposterScrapDealerLogicController.h"

#include "core/GameManager.h"
#include "engine/Texts.h"
#include "farm/ComposterLogicController.h"
#include "map/TownMap.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/UIHandler.h"
#include "widgets/Earn.h"

void ComposterScrapDealerLogicController::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  RoadMap::Stop place = map->StopAt("composter", "dealer's truck"), outside = map->roads.NamedStop("far west S4");
  wayOut = map->roads.Route(place, outside);
  object->SetLocalScale(TownMap::truckScale);
  follower = Add<Follower>(12.0f);
  follower->onEnd.Add(this, [this] { scrapDealerObject_Truck->Hide(); });
  scrapDealerObject_Truck = Create<Model>("truck2");
  scrapDealerObject_Truck->Hide();
  scrapDealerObject_Button = Ui::Root(Layer::Pins).Create<DealerPin>(this, Vec3{0, 13, 0}, "truck2", [this] {
    OnClickOnScrapDealerButton_Composter();
  });
  scrapDealerObject_Button->Hide();
  ComposterLogicController::Instance()->queue.onSold.Add(
      this, &ComposterScrapDealerLogicController::DoOnWorkerReached_At_ScrapDealer);
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { PayWhatIsDue(); });
}

void ComposterScrapDealerLogicController::PayWhatIsDue() {
  const int loads = loadsToPay;
  if (loads <= 0) return;
  loadsToPay = 0;
  const Ref<ComposterLogicController> composter = ComposterLogicController::Instance();
  Earn(composter->building, composter->GetFinalEarning() * std::min(loads, ComposterQueue::length),
       GameCurrencyChangeId::P2_Composter);
}

void ComposterScrapDealerLogicController::CheckTimeAndUpdate_RV_Count() {
  constexpr int dealsInHalfADay = 4, halfADay = 12 * 3600;
  // A clock that was wrong and is right again must not keep the dealer away for years.
  if (const double left = nextDeals.Get() - Time::Utc(); left > 0 && left <= halfADay) return;
  nextDeals = Time::Utc() + halfADay;
  dealsLeft = dealsInHalfADay;
}

void ComposterScrapDealerLogicController::TriggerScrapDealer() {
  CheckTimeAndUpdate_RV_Count();
  if (dealsLeft <= 0 || finalRewardValue > 0 || scrapDealerObject_Truck->IsShown()) return;
  SetPosition(wayOut.At(0));
  object->LookAlong(wayOut.DirectionAt(0));
  scrapDealerObject_Truck->Part("load").SetShown(false);
  scrapDealerObject_Truck->Show();
  scrapDealerObject_Button->Show();
}

void ComposterScrapDealerLogicController::OnClickOnScrapDealerButton_Composter() {
  const int loads = std::clamp(ComposterLogicController::Instance()->queue.Count(), 1, ComposterQueue::length);
  const std::string label = Tr("composter", loads == 1 ? "sell_one" : "sell", loads);
  DealPanel::Open({.title = Tr("composter", "dealer"),
                   .text = Tr("composter", loads == 1 ? "dealer_text_one" : "dealer_text"),
                   .dealer = scrapDealerObject_Truck,
                   .describe = [label](bool) { return label; },
                   .advertPlacement = "Rv_Scrapdealer",
                   .gemEvent = "Gem_scrapdealer",
                   .uiName = "scrap_dealer",
                   .offerName = "offer_popup_buy_trash_from_cleaner_soft_A",
                   .screenName = "Composter Scrap Deal Panel",
                   .onTaken = [this, loads](bool) { DoOnSuccessRv_Or_Gems(loads); }});
}

void ComposterScrapDealerLogicController::DoOnSuccessRv_Or_Gems(int loads) {
  dealsLeft = dealsLeft - 1;
  finalRewardValue = loads;
  totalLoaded = 0;
  loadsToPay = loads;
  scrapDealerObject_Button->Hide();
  ComposterLogicController::Instance()->OnAcceptScrpDeal(loads);
}

void ComposterScrapDealerLogicController::DoOnWorkerReached_At_ScrapDealer() {
  const Ref<ComposterLogicController> composter = ComposterLogicController::Instance();
  Earn(scrapDealerObject_Truck, composter->GetFinalEarning(), GameCurrencyChangeId::P2_Composter);
  ++totalLoaded;
  loadsToPay = loadsToPay - 1;
  ModelPart load = scrapDealerObject_Truck->Part("load");
  load.SetShown(true);
  load.SetScale({1, float(totalLoaded) / float(finalRewardValue), 1});
  if (totalLoaded >= finalRewardValue) DriveAway();
}

void ComposterScrapDealerLogicController::DriveAway() {
  finalRewardValue = 0;
  follower->Go(wayOut);
  // The camera follows the dealer, unless the player is busy with something else.
  if (!UIHandler::IsPlayerBusy()) IsometricCameraTouchControl::Instance()->FollowCameraToTarget(this);
}
