#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Enum.h"
#include "engine/Event.h"
#include "engine/Log.h"
#include "engine/PerGame.h"

// What tasks of the chase event count.
ENUM(ChaseTaskType, NONE, DUMMY_TASK_1, DUMMY_TASK_2, DUMMY_TASK_3, COMPLETE_X_ORDERS_ANY_HUB,
     COMPLETE_X_TRASH_HUB_ORDERS = 6, COMPLETE_X_FARM_HUB_ORDERS, COMPLETE_X_FARMER_MARKET_HUB_ORDERS,
     COLLECT_X_TON_TRASH, HIRE_X_TRUCKS, COMPLETED_REAL_IAP, COMPLETE_X_MISSIONS, COMPLETE_X_BUILDING, SPEND_X_CASH,
     SPEND_X_GEMS, SPEND_X_BIZCASH, EARN_X_GEMS, EARN_X_BIZCASH, WATCH_X_RVS, HIRE_X_CLEANERS, COLLECT_X_MOONSTONES,
     TAKE_X_VIP_ORDERS_ANY_HUB, TAKE_X_VIP_COMPOSTER_HUB_ORDERS, TAKE_X_VIP_TRASH_HUB_ORDERS,
     TAKE_X_VIP_FARM_HUB_ORDERS, TAKE_X_VIP_FARMER_MARKET_HUB_ORDERS, TAKE_X_VIP_NEW_TOWN_HUB_ORDERS,
     COMPLETE_X_NEW_TOWN_HUB_ORDERS, EARN_X_CASH, UPGRADE_HOUSE_FACTORY)

struct ChaseTaskTriggerEventArgs {
  ChaseTaskTriggerEventArgs(ChaseTaskType type) : chaseTaskType(type), amountInt(1) {}
  ChaseTaskTriggerEventArgs(ChaseTaskType type, int amount) : chaseTaskType(type), amountInt(amount) {}
  ChaseTaskTriggerEventArgs(ChaseTaskType type, IdleCurrency amount)
      : chaseTaskType(type), amountIdleCurrency(amount) {}

  ChaseTaskType chaseTaskType;
  int amountInt = 0;
  IdleCurrency amountIdleCurrency;
};

// Only the developers' tools start the chase event. The game reports to it all the same, as the piggy bank listens,
// too. While the event runs, there is a ChaseSystem.
struct ChaseManager {
  static void TriggerChaseTask(const ChaseTaskTriggerEventArgs& args) { taskTrigger->Raise(args); }
  static inline PerGame<Event<ChaseTaskTriggerEventArgs>> taskTrigger;
  // The town is up, and its player has learned enough for events.
  static void OnGameReady() {
    if (gameReady->IsEmpty()) LogInfo("ChaseManager:Chase is disable from config");
    gameReady->Raise();
  }
  static void OnGameSceneChanged() { gameSceneChanged->Raise(); }
  static inline PerGame<Event<>> gameReady, gameSceneChanged;
};
