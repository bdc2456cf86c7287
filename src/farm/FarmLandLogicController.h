#pragma once

#include "buildings/LockedBuilding.h"
#include "core/Module.h"
#include "core/Singleton.h"
#include "farm/FarmData.h"
#include "save/StoredRecord.h"

class Farmland_PersistentTimerHandler;
class ProgressPin;

// A patch of the fields. Seconds count only while the game runs.
class FarmLand_CropHolder : public Component {
 public:
  FarmLand_CropHolder(std::string id, CropDataToSave& crop) : id(std::move(id)), crop(crop) {}
  void OnCreate() override;
  CropHolderStage Stage() const { return crop.cropStageType; }
  PlantType Kind() const { return crop.plantType; }
  const std::string& Name() const { return id; }
  void StartPlantGrowing(PlantType kind, float seconds);
  // The harvester cuts what is ripe, and then the ground is free.
  void SetToharvesting() { SetStage(CropHolderStage::Harvesting); }
  void SetToFree();

 private:
  void SetStage(CropHolderStage stage);
  void ShowGrowth(float part);
  void Grow();
  void OnTimerComplete();

  const std::string id;
  CropDataToSave& crop;
  Ref<Model> plants;
  Ref<ProgressPin> progress;
};

// Stored apart from the fields' levels: when the last chapter begins, these are gone, but the fields stay open.
struct FTUE_FarmLand_Data {
  bool is_FTUEDone = false;
  FIELDS(is_FTUEDone)
};

// The fields: one worker sows with bags from the farm hub, another brings what is ripe to the farm's warehouse and is
// paid for it.
class FarmLandLogicController : public SingletonBaseController<FarmLandLogicController, LockedBuilding>,
                                public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  CurrentFarmLandData currentFarmLandData;
  bool IsUnlocked() const override { return currentFarmLandData.isFarmLandUnlock; }
  Ref<Farmland_PersistentTimerHandler> timerController;

  // The first patch at this stage; empty when there is none.
  Ref<FarmLand_CropHolder> GetCropHolder(CropHolderStage stage) const;
  // Nothing grows, and nothing can be sown: soil comes with the orders of the farm hub.
  bool NeedsSoil() const;
  // Two patches or more are bare and can't be sown, while others may still grow.
  bool HasBarePatches() const;
  // The seconds until each growing crop is ripe.
  std::vector<double> SecondsToRipen() const;
  void GiveEarning(const Ref<Component>& where);

  std::vector<UpgradeLine*> Lines() override;
  void RefreshSigns() override;

 protected:
  void OnUnlocked() override;
  void OpenPanel() override;

 private:
  void InitializePatch();
  void ShowMeadows();
  void StartWork();

  StoredRecord<FTUE_FarmLand_Data> fTUE_FarmLand{this, "farm_land", "isFarmLand_FTUEDone"};
  std::vector<Ref<FarmLand_CropHolder>> list_OfCropHolder;
  // Flowers grow where no patch is yet.
  std::vector<Ref<Model>> meadows;
};
