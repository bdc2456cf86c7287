#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "economy/DumpyardData.h"
#include "engine/Widget.h"
#include "save/StoredValue.h"
#include "town/TruckLoader.h"
#include "ui/WorldButton.h"
#include "ui/WorldSign.h"

class FactoryVisualUpgrade;

// What the dump yard can be raised in, and whether one more load fits into it.
class Data_DumpYard : public SingletonBaseController<Data_DumpYard>,
                      public IFactory,
                      public IUpgradeLevel,
                      public ISingleton {
 public:
  void OnCreate() override;
  // Once the game is up.
  void Init();

  CurrentDumpyardData currentDumpyardData;
  float prestigeEarningMultiplier = 1;
  StoredFlag isDumpYardUnlimited{"dumpyard", "isDumpYardUnlimited"};
  // Whoever set that flag says so here.
  void DoOnUnlimitedIAP_Purchased();
  // The load of the truck that waits before the gate.
  float currentTruckTrashAtDumpyardGate = 0;

  // Counts what lies there and what is on its way in.
  bool CanTruckDumpInDumpYard(float tons) const;
  bool IsCapacityFull() const { return !CanTruckDumpInDumpYard(currentTruckTrashAtDumpyardGate); }
  // Cash for each ton, but for the multiplier that counts everywhere.
  IdleCurrency EarningPerTon() const {
    return currentDumpyardData.GetFinalEarningOfManager() * prestigeEarningMultiplier;
  }
  void PlayCraneAnimation();
  // A plant's truck waits for its load.
  void StartTruckLoader() { truckLoader->Init(); }
  // Where pay rises.
  Ref<Component> Arrow() const { return yard; }

  // From the town, and from the bays beside the yard.
  void DoOnClickOnThisHouse();
  void OnClickExpandHighLightUI();
  void FocusOnDumpYard();
  // A hand asks the player to look at the full yard. Who has opened its panel once knows.
  void DisableHandOnDumpYard();
  void UpdateArrow();

  FactoryType factoryType() const override { return FactoryType::DumpYard; }
  Object& contextGameObject() override { return *object; }
  int GetCurrentLevel() override { return currentDumpyardData.capacity.Level(); }
  int GetMaxUpgradeLevel() override { return currentDumpyardData.capacity.Cap(); }
  void RegistarUpgradeListner(const Entity* owner, std::function<void(int level)> listener) override {
    currentDumpyardData.capacity.onLevelUp.Add(owner, std::move(listener));
  }

  Ref<WorldButton> worldButton;
  Ref<TruckLoader> truckLoader;

 private:
  Ref<Model> yard;
  // The number 3 stands for a hand that has done its work.
  StoredValue<int> isDumpYardHand__FTUE_Done{"dumpyard", "isDumpYardHand__FTUE_Done"};
  static constexpr int handIsDone = 3;
  WorldSign arrow{"upgrade", 26}, alert{"warning", 26}, hand3d_OnDumpyard{"hand", 8, 120};
  Ref<FactoryVisualUpgrade> factoryVisualUpgrade;
  Ref<Animator> crane;
};
