#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "hubs/HubDock.h"
#include "newtown/ConstructionCarriers.h"
#include "ui/TownBuilding.h"

// Carries boxes from the dock onto the ship.
class New_Town_TrashHub_Drone : public CarrierDrone {
 public:
  New_Town_TrashHub_Drone(const Ref<HubDock>& dock, int number) : CarrierDrone(number), dock(dock) {}
  void OnCreate() override;

 private:
  float Pace() const override { return CarrierDroneTuning::Get().harbour; }
  float Altitude() const override { return 50; }
  Routine Work();
  const Ref<HubDock> dock;
};

// The harbour's trash hub: clients order tons of the new town's trash, which its trucks bring instead of going to the
// scrapyard.
class New_Town_Data_HUB : public SingletonBaseController<New_Town_Data_HUB, TownBuilding>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override;

  Ref<OrderHub> orders;
  void OpenOrders();
  void DoOnClickOnThisHouse() override { OpenOrders(); }
  // Nothing can be raised here.
  std::vector<UpgradeLine*> Lines() override { return {}; }
  void UpdateHubTrash(int tons) { dock->StartBoxMakeAnimation(orders->Deliver(tons)); }

 private:
  Ref<HubDock> dock;
};
