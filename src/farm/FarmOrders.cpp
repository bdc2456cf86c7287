#include "farm/FarmOrders.h"

#include "core/App.h"
#include "engine/Engine.h"
#include "engine/Texts.h"
#include "farm/ComposterLogicController.h"
#include "farm/ComposterUIScreen.h"
#include "farm/FarmHubLogicController.h"
#include "farm/FarmLandLogicController.h"
#include "farm/FarmWarehouseLogicController.h"
#include "hubs/RandomOrderGenerator.h"
#include "municipality/MunicipalityManager.h"
#include "municipality/MunicipalityUpgradePanel.h"

// Cleaners bring what bags are made of. Where they queue, a faster composter helps, or else more or faster cleaners.
std::function<void()> LeadToMoreBags() {
  const Ref<ComposterLogicController> composter = ComposterLogicController::Instance();
  const UpgradeLine& composting = composter->currentComposterData.processing;
  if (composter->queue.Count() > 1 && !composter->IsIdle() && !composting.IsAtMaximum())
    return [&composting] { App::GetModule<ComposterUIScreen>()->PlayHighLight(composting); };
  const MunicipalityCurrentData& cleaners = MunicipalityManager::Instance()->GetData(MunicipalityType::Human);
  const UpgradeLine& line = cleaners.hire.CanUpgrade() || cleaners.speed.IsAtMaximum() ? cleaners.hire : cleaners.speed;
  if (line.IsAtMaximum()) return {};
  return [&line] { App::GetModule<MunicipalityUpgradePanel>()->PlayHighLight(line); };
}

HubDescription FarmHubOrders() {
  HubDescription hub{.scope = "farm_hub", .orderKey = "FARM_HUB_ORDER", .timerKey = "farm_hub_order_timer"};
  hub.name = hub.building = "farm_hub";
  hub.hubType = HubType::Farm_Hub;
  hub.placements = {"Gem_skipwaitfarmhub", "Rv_skipwaitfarmhub",    "Gem_farmHubOrderVip",
                    "RV_farmHubViporder",  "Gem_farmHubOrderClaim", "Rv_farmHubOrder2x"};
  hub.reports = {.screen = "Farm Hub Order Panel",
                 .order = "farm_hub",
                 .claim = "farm_hub",
                 .largerClaim = "farm_hub",
                 .vip = "farm_hub",
                 .skipForGems = "farm_hub_hub_instant_order_using_hc",
                 .skipForAdvert = "farm_hub_hub_instant_order_using_rv"};
  hub.color = "green";
  hub.carrier = "tractor";
  hub.isOnWater = false;
  hub.completedKey = "FarmHUb_CompletedOrder";
  hub.purchaseScope = "farm_hub";
  hub.purchaseKey = "FARM_HUB_BIG_ORDER_IAP";
  hub.goods = {"bag"};
  hub.luck = {1, 2};
  hub.paysVipLoyaltyOnce = true;
  hub.obstacle = []() -> std::optional<HubDescription::Obstacle> {
    const Ref<ComposterLogicController> composter = ComposterLogicController::Instance();
    const bool isTractorLoaded = FarmHubLogicController::Instance()->orders->order.truckStartedForHUB > 0;
    if (isTractorLoaded || composter->AvailableBagsInCapacityArea() > 0) return {};
    return {{Tr("farm_hub", "no_bags"), LeadToMoreBags()}};
  };
  hub.pays = GameCurrencyChangeId::P2_FertilizerHub;
  hub.reportClaim = &MissionEventHandler::TriggerOnFarmHubOrderCompleted;
  hub.chaseTask = ChaseTaskType::COMPLETE_X_FARM_HUB_ORDERS;
  return hub;
}

// An order for one, two or all three kinds of crops.
static std::vector<int> DrawCrops(int from, int below) {
  std::vector<int> crops = RandomOrderGenerator::IfValid(RandomOrderGenerator(from, below).GetRandomCombo(33, 33, 34));
  Engine::Get().random.Shuffle(crops);
  return crops;
}

HubDescription FarmerMarketOrders() {
  HubDescription hub{.scope = "farmer_market", .orderKey = "farmer_market_data", .timerKey = "farm_market_timer"};
  hub.name = "farmers_market";
  hub.building = "market";
  hub.hubType = HubType::Farmers_Market;
  hub.placements = {"Gem_skipwaitFarmMarket", "Rv_skipwaitFarmMarket",    "Gem_farmMarketOrderVip",
                    "RV_farmMarketViporder",  "Gem_farmMarketOrderClaim", "Rv_farmMarketOrder2x"};
  hub.reports = {.screen = "Farmer Market Order Panel",
                 .order = "farmers_market_hub",
                 .claim = "farmer_market_hub",
                 .largerClaim = "farmer_market_hub",
                 .vip = "farmer_market",
                 .skipForGems = "farmer_market_hub_instant_order_hc",
                 .skipForAdvert = "farmer_market_hub_instant_order_using_rv"};
  hub.color = "orange";
  hub.carrier = "truck_farm";
  hub.isOnWater = false;
  hub.completedKey = "FarmerMarket_CompletedOrder";
  hub.purchaseScope = "farmer_market";
  hub.purchaseKey = "FARMER_MARKET_HUB_BIG_ORDER_IAP";
  hub.goods = {"corn", "tomato", "watermelon"};
  hub.drawOrder = DrawCrops;
  hub.unitPay = YardFireAndSorting;
  hub.vipPay = [](const IdleCurrency& each) { return each * 2; };
  hub.luck = {0.5f, 1};
  hub.obstacle = []() -> std::optional<HubDescription::Obstacle> {
    const CurrentFarmWarehousedata& warehouse = FarmWarehouseLogicController::Instance()->currentFarmWarehousedata;
    if (warehouse.TotalStorageUsed() + warehouse.cropsOnTheWay > 0) return {};
    if (!FarmLandLogicController::Instance()->NeedsSoil()) return {};
    return {{Tr("farmers_market", "no_soil"), [] { FarmHubLogicController::Instance()->OpenOrders(); }}};
  };
  hub.pays = GameCurrencyChangeId::P2_FarmerMarketHub;
  hub.canCancel = true;
  hub.reportClaim = &MissionEventHandler::TriggerOnFarmerMarketOrderCompleted;
  hub.chaseTask = ChaseTaskType::COMPLETE_X_FARMER_MARKET_HUB_ORDERS;
  return hub;
}
