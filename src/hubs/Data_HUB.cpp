#include "hubs/Data_HUB.h"

#include "core/GameChapter.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "hubs/Data_HUB_Animation.h"
#include "hubs/MainOrderScreenViewHub.h"
#include "hubs/ShowOrders.h"
#include "map/TownMap.h"
#include "missions/MissionTargets.h"
#include "plants/Data_PowerPlant.h"
#include "services/PromotionView.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/BottomHUD.h"
#include "ui/TOPHUD.h"
#include "ui/UIHandler.h"

using Triggers = OneTimeTriggerPointsManager::TriggerIDs;

static HubDescription Description() {
  HubDescription hub{.scope = "trash_hub", .orderKey = "TrashHUB_OrderData", .timerKey = "trash_hub_order_timer"};
  hub.isShipped = true;
  hub.reportClaim = &MissionEventHandler::TriggerOnTrashHubOrderCompleted;
  hub.chaseTask = ChaseTaskType::COMPLETE_X_TRASH_HUB_ORDERS;
  return hub;
}

void Data_HUB::OnCreate() {
  const Ref<TownMap> map = TownMap::Instance();
  const TownMap::Place& site = map->Site("trash hub");
  // The camera also shows the boat.
  SetUpBuilding({.name = "trash_hub",
                 .mission = MissionUnlockType::TrashHub,
                 .report = "trashhub",
                 .stateKey = "TrashHUB_UnlockStatus"},
                "trash hub", "trash_hub", {.view = TownMap::From(site, {0, 0, 14}) - site.position, .zoom = 70});
  orders = Create<OrderHub>(Description());
}

void Data_HUB::Init() {
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  SetUpGate();
  MissionTargets::Add(TaskType::TrashHubOrder, this, [this] { IsUnlocked() ? OpenOrders() : lock->PointOut(); });
  if (Data_PowerPlant::Instance()->PowerPlant_unlock) gate.Set_ManualUnlock();
  const bool isOpen = GameChapter::CurrentPrestigeLevel() > 0 || tutorials->isTrashHubUnlockFTUEDone();
  if (isOpen && gate.state != UnlockGate::State::Forced) gate.Set_UnlockSetUp();
  OneTimeTriggerPointsManager::Extensions::UpdateKey(Triggers::UNLOCKED_TRASH_HUB, IsUnlocked());
  HangLock();
  lock->onLanded.Add(this, [this] { OpenForOrders(true); });
  if (IsUnlocked()) OpenForOrders(tutorials->fTUE_TrashHUB.IsUnderWay());
}

void Data_HUB::OnUnlocked() {
  OneTimeTriggerPointsManager::AddTriggeredKey(Triggers::UNLOCKED_TRASH_HUB);
  if (!gate.wasFree)
    SendUnlockEvent("click", TriggeredBy::button, "click on trash hub patch_cash", 2, "12_ftue_trash_hub_unlock_cash");
  FTUE_Handler::Instance()->fTUE_TrashHUB.StartFTUE_Tutorial();
}

// The dock begins to work, and the order shows above it and in the bar.
void Data_HUB::OpenForOrders(bool isFirstOrder) {
  dock = Create<Data_HUB_Animation>(orders, building);
  ShowOrders(orders, building, "boat", [this] { OpenOrders(); });
  orders->Open(isFirstOrder);
  dock->MakeMissingBoxes();
  // From now on clients pay in business cash: its counter is there, also when all of it is spent.
  UIHandler::Instance()->topHUD->ShowView(TopView::BizCash, true);
}

void Data_HUB::OpenOrders() {
  if (orders->IsOpen()) BottomHUD::OpenOrderScreen<MainOrderScreenViewHub>(this);
}

void Data_HUB::UpdateHubTrash(int tons) { dock->StartBoxMakeAnimation(orders->Deliver(tons)); }
