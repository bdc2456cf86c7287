#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Follower.h"
#include "newtown/ChipFactoryData.h"
#include "ui/BuildingPanel.h"

class Animator;
class StockPin;

// Makes chips of the new town's trash, and each pays in business cash. A robot carries them to the generator, where
// many of them become a gem, which waits for the player's tap.
class P4_AI_CHIP_LogicController : public SingletonBaseController<P4_AI_CHIP_LogicController, LockedBuilding>,
                                   public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  RunTimeData_AI_CHIP runTimeData_AI_Chip;
  bool IsUnlocked() const override { return runTimeData_AI_Chip.isAI_ChipUnlock; }
  std::vector<UpgradeLine*> Lines() override {
    return {&runTimeData_AI_Chip.earning, &runTimeData_AI_Chip.chipProduction};
  }
  // At most one chip is made of a load; what is left of it counts for the next.
  void OnReachedTruck_To_AI_Chip_Factory(float carriedTrash_InTon);
  // The robot has brought a chip to the generator.
  void OnReachedAtGemGenerator();

 protected:
  void OnUnlocked() override;
  void OpenPanel() override;

 private:
  void OpenForWork();
  void ShowStock();
  void DoOnClick_GemsCollectButton();
  // Moves the factory's machines for each load that comes.
  Ref<Animator> work;
  Ref<Model> gemGenerator;
  Ref<StockPin> totalTrashCollected, totalChipCollected;
  Ref<Pin> gemsCollectButton;
  Ref<Text> totalGemsToCollect;
};

// Carries one chip at a time, as long as there are some.
class P4_AI_Chip_Robot : public Component {
 public:
  explicit P4_AI_Chip_Robot(Spline way) : way(std::move(way)) {}
  void OnCreate() override;

 private:
  Routine Work();
  const Spline way;
  Ref<Follower> follower;
  Ref<Model> body;
};

class AI_ChipScreen : public BuildingPanel {
 public:
  std::string screenTitle() const override { return "AI Chip"; }

 protected:
  void Fill() override;
  bool MayEndWithAdvert(bool /*isTapBeside*/) const override { return true; }
  Ref<TownBuilding> Home() const override { return P4_AI_CHIP_LogicController::Instance(); }
};
