#include "hubs/Data_HUB.h"

#include "core/GameManager.h"
#include "core/OneTimeTriggerPointsManager.h"
#include "core/ScriptableObjectProvider.h"
#include "hubs/HubOrderStatusView.h"
#include "hubs/MainOrderScreenViewHub.h"
#include "hubs/OrderHudButtonView.h"
#include "missions/MissionTargets.h"
#include "plants/Data_incinerator.h"
#include "services/GA_Event_Wrapper.h"
#include "town/Data_DumpYard.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/BottomHUD.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/PopUpGenerator.h"
#include "ui/UIHandler.h"

using Triggers = OneTimeTriggerPointsManager::TriggerIDs;

static HubDescription Description() {
  HubDescription hub;
  hub.unitPay = [] {
    return Data_DumpYard::Instance()->currentDumpyardData.earning.Value() +
           Data_incinerator::Instance()->currentIncin_data.earning.Value();
  };
  hub.waitSeconds[0] = 90;
  hub.isShipped = true;
  hub.reportClaim = &MissionEventHandler::TriggerOnTrashHubOrderCompleted;
  hub.chaseTask = ChaseTaskType::COMPLETE_X_TRASH_HUB_ORDERS;
  return hub;
}

void Data_HUB::OnCreate() {
  object->name = "Trash hub";
  building = TownMap::Instance()->PutUp(*object, "trash hub", "trash_hub");
  orders = Create<OrderHub>(Description());
  Add<WorldButton>([this] { DoOnClickOnThisHouse(); });
}

void Data_HUB::Init() {
  const Ref<FTUE_Handler> tutorials = FTUE_Handler::Instance();
  gate.SetUp(this, {.details = ScriptableObjectProvider::Get<FactoryUnlockDetails>("trash_hub_unlock"),
                    .manualTrigger = Triggers::MANUAL_UNLOCK_UI_TRASH_HUB,
                    .forcedTrigger = Triggers::FORCED_UNLOCK_UI_TRASH_HUB,
                    .scope = "trash_hub",
                    .key = "TrashHUB_UnlockStatus",
                    .feature = MissionUnlockType::TrashHub});
  MissionTargets::Add(TaskType::TrashHubOrder, this, [this] { IsUnlocked() ? OpenOrders() : lock->PointOut(); });
  if (tutorials->isPowerPlantFTUEDone()) gate.Set_ManualUnlock();
  if (tutorials->isTrashHubUnlockFTUEDone()) gate.Set_UnlockSetUp();
  OneTimeTriggerPointsManager::Extensions::UpdateKey(Triggers::UNLOCKED_TRASH_HUB, IsUnlocked());
  GameManager::Instance()->AddUnlockMissionKey(IsUnlocked(), MissionUnlockType::TrashHub);
  gate.onUnlocked.Add(this, &Data_HUB::OnUnlocked);
  lock = Add<UnlockFunctionality>(gate, building, Tr("trash_hub", "title"));
  lock->onLanded.Add(this, [this] { OpenForOrders(true); });
  if (IsUnlocked()) {
    OpenForOrders(false);
    // The game may have ended in the middle of it.
    tutorials->fTUE_TrashHUB.current_Tutorial = 1;
    tutorials->fTUE_TrashHUB.StartFTUE_Tutorial();
  } else if (gate.state == UnlockGate::State::Forced) {
    SetTrash_HUB_Lock_To_ForcedUnlock();
  }
}

void Data_HUB::SetTrash_HUB_Lock_To_ForcedUnlock() {
  isForced = true;
  gate.Set_ForcedUnlock();
  FTUE_Handler::Instance()->fTUE_TrashHUB.StartFTUE_Tutorial();
}

void Data_HUB::OnUnlocked() {
  OneTimeTriggerPointsManager::AddTriggeredKey(Triggers::UNLOCKED_TRASH_HUB);
  GameManager::Instance()->AddUnlockMissionKey(true, MissionUnlockType::TrashHub);
  MissionEventHandler::Instance()->TriggerUnlockFactory(MissionUnlockType::TrashHub);
  GA_Event_Wrapper::TriggerModuleUnlockedEvent("trashhub", isForced);
  if (isForced) return;
  StepTutorial& tutorial = FTUE_Handler::Instance()->fTUE_TrashHUB;
  tutorial.current_Tutorial = 1;
  tutorial.StartFTUE_Tutorial();
}

// From now on the order shows above the hub and in the bar.
void Data_HUB::OpenForOrders(bool isNew) {
  UIHandler::Instance()
      ->bottomHUD->AddButton("boat", "trash_hub", "blue", [this] { OpenOrders(); })
      ->Create<OrderHudButtonView>(orders);
  Ui::Root(Layer::Pins).Create<HubOrderStatusView>(orders, building, 22.0f, [this] { OpenOrders(); });
  orders->onPaid.Add(this, [this](IdleCurrency cash, int biz) {
    PopUpGenerator::Popup(building, cash);
    PopUpGenerator::Popup_BizCash(building, std::to_string(biz));
  });
  orders->Open(isNew);
}

void Data_HUB::DoOnClickOnThisHouse() { IsUnlocked() ? OpenOrders() : lock->OnClickUnlock(); }

void Data_HUB::OpenOrders() {
  if (orders->IsOpen()) BottomHUD::OpenOrderScreen<MainOrderScreenViewHub>(this);
}

void Data_HUB::FocusOnThisArea() { IsometricCameraTouchControl::Instance()->FocusOn(Position(), 70); }

// Each ton is a box, and boxes go on board one after the other.
void Data_HUB::UpdateHubTrash(int tons) {
  for (int boxes = orders->Deliver(tons); boxes > 0; --boxes)
    After(Clock::Game, 2 + 2 * float(boxes), [this] { orders->BoxLoaded(); });
}
