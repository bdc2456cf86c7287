#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "economy/IdleCurrency.h"
#include "map/TownMap.h"
#include "town/OldTownSplineProvider.h"

class IndiHousingData;
class View_IndiHousing;

// All houses of the old town, by the number of their plot.
class Controller_Housing : public SingletonBaseController<Controller_Housing>, public IDataInitialize {
 public:
  void OnCreate() override;
  void PreInit() override;
  void Init() override;

  // Empty for an unknown id.
  Ref<IndiHousingData> GetHousingData(int uniqueId) const;
  Ref<View_IndiHousing> GetHousingView(int uniqueId) const;
  std::vector<Ref<IndiHousingData>> GetHousingDataOnCurrentPrestige() const;
  // Lets a house begin to work, as no trash lies on its plot any more.
  void StartHouse(int uniqueId);

  Event<Ref<IndiHousingData>> onHouseStarted;
  Event<> onDarkHouseTapped, onBurningHouseTapped;

  // What all houses at work pay for a ton, added up, without the chapter's multiplier.
  IdleCurrency GetAllHousingTotalEarningPerTon() const;
  float GetAllHousingTotalPowerRequirement() const;

  // One can see from afar that something became better on this plot: a building's new look, or a step in the repair of
  // a ruin.
  Event<int> onNewLook;

  std::vector<Ref<IndiHousingData>> listHousingData;
  std::vector<Ref<View_IndiHousing>> listHousingView;
  OldTownSplineProvider townSplineProvider;
};
