#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Singleton.h"
#include "hubs/OrderHub.h"

class Data_HUB_Animation;

// The trash hub of the old town: clients order tons of trash, which garbage trucks bring instead of going to the dump
// yard, and a boat takes them away.
class Data_HUB : public SingletonBaseController<Data_HUB, LockedBuilding>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override;

  Ref<OrderHub> orders;
  void OnClickUnlock() { lock->OnClickUnlock(); }
  // From now on the player can open the hub for nothing, and its tutorial says so.
  void SetTrash_HUB_Lock_To_ForcedUnlock() { SetLock_To_ForcedUnlock(); }
  void OpenOrders();
  // Nothing can be raised here.
  std::vector<UpgradeLine*> Lines() override { return {}; }

  // --- For the trucks
  bool CanTruckStartForHUB() const { return orders->CanTruckStart(); }
  // The first counts tons that are on their way to the hub, the second tons that have arrived.
  void UpdateTruckStartedForHUB(int tons) { orders->TruckStarted(tons); }
  void UpdateHubTrash(int tons);

 private:
  void OnUnlocked() override;
  void OpenPanel() override { OpenOrders(); }
  void OpenForOrders(bool isFirstOrder);

  Ref<Data_HUB_Animation> dock;
};
