#include "TestFolder.h"
#include "core/ScriptableObjectProvider.h"
#include "economy/PrestigeLevelData.h"
#include "economy/Prices.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "plants/FactoryData.h"
#include "store/StoreBaseData.h"

// Slips in a file from outside that would give something away, or put it out of everybody's reach.
TEST(Prices, ASlipMakesNothingFree) {
  const TestFolder folder;
  struct Case {
    const char *written, *told;
  };
  for (const auto& [written, told] : std::vector<Case>{
           {R"({"store": {"m_timeTravelDatas": [{"gemPrise": 20}]}})", "gemPrise: nothing has this name"},
           {R"({"store": {"m_timeTravelDatas": [{"gemPrice": 0}]}})", "gemPrice: 0 is out of range"},
           {R"({"prestige_1_data": {"missionSkipTimeGemCost": 0}})", "missionSkipTimeGemCost: 0 is out of range"},
           {R"({"power_plant_unlock": {"unlockCosts": []}})", "unlockCosts: nothing has this name"},
           {R"({"power_plant_unlock": {"unlockCost": []}})", "what is sold has a price"},
           {R"({"power_plant_unlock": {"unlockCost": [{"unlockCost": 0}]}})", "a price must be above 0"},
           {R"({"power_plant_unlock": {"unlockCost": [{"unlockCost": 1e300}]}})", "beyond all"},
           {R"({"incinerator_config": {"baseUpgradeCost_Earning": {"baseUpgradeCost": 0}}})",
            "a price must be above 0"},
           {R"({"incinerator_config": {"baseUpgradeCost_Earning": {"baseUpgradeCost": 1e300}}})", "beyond all"},
           {R"({"incinerator_config": {"gemCostForTruckCapacityUpgrade": 0}})", "a price must be above 0"}}) {
    ReplaceFile(folder / "remote.json", written);
    const Engine engine({.data = folder});
    LogCapture log;
    const auto& store = ScriptableObjectProvider::Get<StoreBaseData>("store");
    const auto& lock = ScriptableObjectProvider::Get<UnlockPrice>("power_plant_unlock");
    const auto& plant = ScriptableObjectProvider::Get<BaseIncineratorFactoryData>("incinerator_config");
    const auto& chapter = ScriptableObjectProvider::Get<PrestigeLevelData>("prestige_1_data");
    EXPECT_TRUE(log.Has(told)) << written;
    EXPECT_GE(chapter.missionSkipTimeGemCost, 25) << written;
    for (const auto& travel : store.m_timeTravelDatas) EXPECT_GE(travel.gemPrice, 20) << written;
    for (const IdleCurrency price : {lock.unlockCost.at(0).unlockCost, plant.baseUpgradeCost_Earning(0),
                                     IdleCurrency(plant.gemCostForTruckCapacityUpgrade)})
      EXPECT_TRUE(price > 1 && price < 1e9) << written;
  }
}
