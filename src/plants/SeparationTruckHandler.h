#pragma once

#include "buildings/Belt.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Animator.h"
#include "save/StoredValue.h"
#include "traffic/Fleet.h"

// Brings trash from the dump yard to the separation plant.
class Separation_TruckType : public FleetTruck {
 public:
  Separation_TruckType();
  void OnCreate() override;

 protected:
  Routine Load() override;
  Routine Unload() override;

 private:
  bool IsInLineAtYard() const;
  Routine TakeLoads();

  bool isAtHeap = false, hasLoad = false;
};

// What goes on at the separation plant: its trucks, the claw and the belt, and the pile that aircraft drop beside it.
class SeparationTruckHandler : public SingletonBaseController<SeparationTruckHandler>, public IDataInitialize {
 public:
  void OnCreate() override;
  void Init() override;
  void InstantiateTruck_OnLaunch();

  // Sorts one load within the plant's time. Loads become boxes to recycle and boxes to burn in turn.
  Routine Sort();

  // An aircraft has dropped its load on the pile. It is sorted between the trucks' loads, and nobody is paid for it.
  void SetDroneTrashPileData();

  Ref<Fleet> fleet;

 private:
  Routine SortPile();
  void ShowPile();

  // How many loads of aircraft wait on the pile.
  StoredValue<int> droneAndHeliTrashDumpCount{"separation", "droneAndHeliTrashCount"};
  Ref<Animator> claw;
  Ref<Belt> belt;
  int currentTurn = 0;
  // How many loads are being sorted.
  int working = 0;
  // The size of the pile that is shown, from 0 to 1.
  float shownPile = 0;
  Tween growing;
};
