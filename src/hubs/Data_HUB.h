#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "economy/UnlockGate.h"
#include "engine/Model.h"
#include "hubs/OrderHub.h"
#include "ui/UnlockFunctionality.h"
#include "ui/WorldButton.h"

// The trash hub of the old town: clients order tons of trash, which garbage trucks bring instead of going to the dump
// yard, and a boat takes them away.
class Data_HUB : public SingletonBaseController<Data_HUB>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override;

  Ref<OrderHub> orders;
  UnlockGate gate;
  Ref<UnlockFunctionality> lock;
  bool IsUnlocked() const { return gate.IsUnlocked(); }
  void OnClickUnlock() { lock->OnClickUnlock(); }
  // From now on it costs nothing, and its tutorial shows so.
  void SetTrash_HUB_Lock_To_ForcedUnlock();
  void FocusOnThisArea();
  void OpenOrders();

  // --- For the trucks
  bool CanTruckStartForHUB() const { return orders->CanTruckStart(); }
  // Tons on their way, and tons that have arrived.
  void UpdateTruckStartedForHUB(int tons) { orders->TruckStarted(tons); }
  void UpdateHubTrash(int tons);

 private:
  void DoOnClickOnThisHouse();
  void OnUnlocked();
  void OpenForOrders(bool isNew);

  Ref<Model> building;
  bool isForced = false;
};
