#include "depot/TruckInfoScriptableObject.h"

#include "core/MissionEventHandler.h"
#include "economy/Prices.h"
#include "engine/Misspelt.h"
#include "save/ScopeExtensions.h"
#include "ui/TownBuilding.h"

namespace {

// What differs between the models besides their tuning.
struct Names {
  const char *tuning, *key, *title;
  const char *hire, *earning, *loading;
};
const Names& NamesOf(TruckModel model) {
  static const std::map<TruckModel, Names> names = {
      {TruckModel::Type1,
       {"truck_1", "TruckData1", "Small truck", "truck1_hire_data_provider", "truck1_earning_data_provider",
        "truck1_loading_speed_data_provider"}},
      {TruckModel::Type2,
       {"truck_2", "TruckData2", "Press truck", "truck2_hire_data_provider", "truck2_earning_data_provider",
        "truck2_loading_speed_data_provider"}},
      {TruckModel::Type3,
       {"truck_3", "TruckData3", "Skip truck", "truck3_hire_data_provider", "truck3_earning_data_provider",
        "truck3_loading_speed_data_provider"}},
      {TruckModel::Type4,
       {"truck_4", "TruckData4", "Big hauler", "truck4_hire_data_provider", "truck4_earning_data_provider",
        "truck4_loading_speed_data_provider"}},
      {TruckModel::Drone,
       {"truck_drone", "Drone", "Drone", "drone_hire_data_provider", "drone_earning_data_provider",
        "drone_loading_speed_data_provider"}},
      {TruckModel::HeliCopter,
       {"truck_helicopter", "HousingHeli", "Helicopter", "helicopter_hire_data_provider",
        "helicopter_earning_data_provider", "helicopter_loading_speed_data_provider"}}};
  return names.at(model);
}

}  // namespace

void TruckTuning::Check() const {
  if (capacity <= 0 || baseloadingSpeed <= 0 || movingSpeedValue <= 0) {
    throw WrongValue("a truck must hold something, load and drive");
  }
  CheckPrices(dronePurchaseData);
  if (IsAircraft()) return;
  CheckPrice(baseHireCost);
  CheckPrice(hireCost_gems);
  if (hireCostMultiplier <= 0) throw WrongValue("its price must be above 0 at every level");
}

void TruckInfoScriptableObject::Init(TruckModel model, int limit) {
  truckModel = model;
  Names names = NamesOf(model);
  // Without names the upgrades of a model that this chapter doesn't offer stand in no list.
  if (limit == 0) names.hire = names.earning = names.loading = "";
  m_earningMultiplierChain.m_title = "Truck->Earning->" + EnumName(model);
  LoadAllOf(tuning, std::string("tuning/") + names.tuning);
  Load();
  const UpgradeLine::Building depot{TruckDepotExtension::ScopeName, GameCurrencyChangeId::TruckDepot, names.title,
                                    "TruckUIPanel"};
  hire.SetUp(depot,
             {.value = [](int level) { return IdleCurrency(level); },
              .price = [this](int owned) -> IdleCurrency {
                const int paid = owned - tempTruckHireCountUsingRv;
                if (tuning.IsAircraft()) return tuning.dronePurchaseData(paid);
                const std::vector<IdleCurrency>& first = tuning.truckHireArray;
                if (paid >= 0 && paid < int(first.size())) return first[size_t(paid)];
                // After the trucks with prices of their own none is cheaper than the last of them.
                const IdleCurrency price = tuning.baseHireCost * std::pow(tuning.hireCostMultiplier, paid);
                return first.empty() || paid < 0 ? price : std::max(price, first.back());
              },
              .cap = limit,
              .pattern = "0",
              .currencyAt =
                  [this](int owned) { return tuning.dronePurchaseData.At(owned - tempTruckHireCountUsingRv).currency; },
              .id = names.hire,
              .propertyTitle = "Quantity"});
  loadingSpeed.SetUp(depot, {.value = BaseCapacity{tuning.baseloadingSpeed, tuning.loadingSpeedIncremental},
                             .price = tuning.baseUpgradeCost,
                             .cap = tuning.maxNoOfLevels,
                             .pattern = "0.0##",
                             .id = names.loading,
                             .propertyTitle = "Loading speed",
                             .missions = TypeOfLevelUp::LevelUpTruck,
                             .truck = model,
                             // Some missions ask for a model's level, others for the speed of any truck.
                             .report = [model](int level) {
                               MissionEventHandler::Instance()->TriggerLevelUp(TypeOfLevelUp::LevelUpAllTrucksSpeed,
                                                                               level, model);
                             }});
  earning.SetUp(depot, {.value = tuning.baseEarning,
                        .price = tuning.baseUpgradeCost_Earning,
                        .cap = tuning.maxNoOfLevels_Earning,
                        .id = names.earning,
                        .propertyTitle = "Earnings",
                        .missions = TypeOfLevelUp::LevelUpTruck_Earning,
                        .truck = model});
}

bool TruckInfoScriptableObject::IsEnoughCashForAllUpgrade(TownBuilding& depot) {
  return std::ranges::any_of(Lines(), [&depot](const UpgradeLine* line) { return depot.IsGoodBuy(*line); });
}

std::string TruckInfoScriptableObject::Key() const { return NamesOf(truckModel).key; }

void TruckInfoScriptableObject::Load() {
  AppStatic::DataSystem().ReadObject(TruckDepotExtension::ScopeName, Key(), *this);
}

// A model of which the player never had one isn't stored.
void TruckInfoScriptableObject::Save() const {
  if (truckCurrentQuantity() > 0 || advertHires.hired > 0 || TruckDepotExtension::HasTruckDepotKey(Key())) {
    TruckDepotExtension::SetTruckDepotObject(Key(), *this);
  }
}
